#include "game/shell/windows/MessageWindows.h"

#include "game/base/FindWindow.h"
#include "game/base/Later.h"
#include "game/base/LocalizeKeys.h"
#include "game/base/LocalizeString.h"
#include "game/base/Show.h"
#include "game/shell/windows/DrawOver.h"
#include "game/shell/windows/MissionWindow.h"
#include "game/shell/windows/MissionsWindow.h"

namespace Game {
namespace {

/// Hides the window after `seconds` of game time. Does nothing if the window's scene has ended by then.
void HideLater(Veltrane::UI::Window& window, float seconds) {
    AfterSeconds(window, seconds, [](auto& shown) { shown.Hide(); });
}

}  // namespace

void QuestionWindow::Describe(TypeBuilder<QuestionWindow>& type) {
    type.Field<&QuestionWindow::title>()
        .Field<&QuestionWindow::description>()
        .Field<&QuestionWindow::buttonText>()
        .Field<&QuestionWindow::button>();
}

void QuestionWindow::Apologize(std::string_view reasonKey, std::string_view defaultReason) {
    using Keys = LocalizeKeys;
    auto text = &LocalizeString::GetLocalize;
    Show(text(Keys::Sorry_Key, Keys::Sorry_Default), text(reasonKey, defaultReason),
         text(Keys::Ok_Key, Keys::Ok_Default));
    reason = reasonKey;
}

void QuestionWindow::Show(const std::string& titleText, const std::string& descriptionText,
                          const std::string& /*buttonTextText*/,
                          const std::function<void()>& onButtonClicked) {
    if (Core::UI) Core::UI->ShowWindow(WindowKey);
    ShowText(title, titleText);
    ShowText(description, descriptionText);
    reason.clear();
    if (onButtonClicked) onButtonClicked();
}

void WaitingWindow::Describe(TypeBuilder<WaitingWindow>& type) { type.Field<&WaitingWindow::hideAfter>(); }

void WaitingWindow::OnWillShow() {
    HudWindow::OnWillShow();
    DrawOver(*this, FindWindow<MissionWindow>());
    DrawOver(*this, FindWindow<MissionsWindow>());
}

void WaitingWindow::OnShown() {
    HudWindow::OnShown();
    HideLater(*this, hideAfter);
}

void LoadingWindow::Describe(TypeBuilder<LoadingWindow>& type) { type.Field<&LoadingWindow::hideAfter>(); }

void LoadingWindow::OnWillShow() {
    HudWindow::OnWillShow();
    DrawOverAll(*this);
}

void LoadingWindow::OnShown() {
    HudWindow::OnShown();
    cover.Take();
    HideLater(*this, hideAfter);
}

void LoadingWindow::OnWillHide() {
    cover.Release();
    HudWindow::OnWillHide();
}

void LoadingWindow::OnDestroy() {
    HudWindow::OnDestroy();
    cover.Release();
}

void RegisterMessageWindows(TypeRegistry& types) {
    AddComponent<QuestionWindow, Veltrane::UI::HudWindow>(types, "Game.QuestionWindow");
    AddComponent<WaitingWindow, Veltrane::UI::HudWindow>(types, "Game.WaitingWindow");
    AddComponent<LoadingWindow, Veltrane::UI::HudWindow>(types, "Game.LoadingWindow");
}

}  // namespace Game
