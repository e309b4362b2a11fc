#pragma once

#include "game/base/Namespaces.h"
#include "platform/canvas/Button.h"
#include "sdk/controls/InputField.h"

namespace Game {

/// The form in which the player signs in at the master server, or creates an account.
class UIAuth : public Component {
public:
    static void Describe(TypeBuilder<UIAuth>& type);

    Ref<SceneObject> _registrationContent, _loginContent, _loadingContent;
    Ref<SceneObject> _lastContent;  ///< the form that was sent last; shown again when the connection ends
    Ref<Veltrane::UI::InputField> _rUsernameIF, _rEmailIF, _rPasswordIF;
    Ref<Button> _rContinueButton, _toLTextButton;
    Ref<Veltrane::UI::InputField> _lEmailIF, _lPasswordIF;
    Ref<Button> _lContinueButton, _toRTextButton;

    void ChangeContent(SceneObject* panel);  ///< shows only this panel; null hides all panels
    void OnCreate() override;

private:
    void SignIn();
    void SignUp();
    void FollowState();
};

}  // namespace Game
