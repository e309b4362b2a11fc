#include "sdk/config/ConfigTools.h"
#include "sdk/core/ServiceAttributes.h"
#include "sdk/data/DataService.h"
#include "sdk/util/FileUtility.h"
#include "tests/sdk/data/DataTest.h"

namespace Veltrane::Data {
namespace {

using Answers = std::vector<std::string>;

TEST_F(DataTest, WhatWasSavedIsThereAfterARestart) {
    Number("level")->SetValue(7);
    data->GetProperty<NullableString>("name", "Ann", ContainerKey("Local"), "people");
    data->GetProperty<NullableString>("nothing");
    app.NotifyPause(true);
    EXPECT_TRUE(Store().Has("chunk_0_0"));
    EXPECT_TRUE(Store().Has("chunk_0_0__people"));
    EXPECT_EQ(Store().GetString("dict_formatter_meta_0"), "chunk_0_0;chunk_0_0__people");

    Start();
    EXPECT_EQ(Number("level")->Value(), 7);
    EXPECT_EQ(data->GetProperty<NullableString>("name")->Value(), "Ann");
    EXPECT_EQ(data->GetProperty<NullableString>("nothing")->Value(), std::nullopt);
    EXPECT_EQ(log.Texts(LogLevel::Error), Answers());
}

TEST_F(DataTest, TheInternalContainerKeepsReadableTexts) {
    data->GetProperty<NullableString>("who", "me", data->InternalContainerKey());
    EXPECT_TRUE(SaveNow("Internal"));
    EXPECT_EQ(
        Store().GetString("who"),
        "{\"property\":{\"core_InstanceType\":\"Veltrane.SmartProperty`1[[System.String, mscorlib]], Core\","
        "\"storedValue\":\"me\"},\"version\":0}");
    Start();
    EXPECT_EQ(data->GetProperty<NullableString>("who", data->InternalContainerKey())->Value(), "me");
}

TEST_F(DataTest, NothingIsSavedBeforeTheStart) {
    DataService service;
    Answers answers;
    auto note = [&](const DataOperationResult& result) { answers.push_back(*result.ErrorCode()); };
    auto noteKey = [&](auto& key, const DataOperationResult& result) {
        answers.push_back(key + " " + *result.ErrorCode());
    };
    service.SaveAll(note);
    service.Save("Local", noteKey);
    service.SaveProperty("level", noteKey);
    service.DeletePropertyAndSave("level", note);
    service.DeletePropertiesAndSave({"level"}, note);
    service.CanSave("Local", noteKey);
    service.InitializeDataContainer("Local", noteKey);
    EXPECT_EQ(service.CurrentProfileIdentifier(), "");
    EXPECT_EQ(answers, (Answers{"cannot_save_data", "Local cannot_save_data", "level cannot_save_data",
                                "cannot_save_data", "cannot_save_data", "Local cannot_save_data",
                                "Local initialization_failed"}));
    EXPECT_TRUE(
        log.Has(LogLevel::Warning, "Cannot save data container 'Local' until 'DataService' is initialized."));
}

// Saves on threads

TEST_F(DataTest, AThreadedSaveWritesWhatWasThereWhenItBegan) {
    auto level = Number("level");
    level->SetValue(1);
    int answers = 0;
    data->Save("Local", [&](auto&, bool succeeded) { answers += succeeded; });
    level->SetValue(2);
    EXPECT_FALSE(Store().Has("chunk_0_0"));
    FinishThreads();
    EXPECT_EQ(answers, 1);
    Start();
    EXPECT_EQ(Number("level")->Value(), 1);
}

TEST_F(DataTest, AnOlderSaveNeverReplacesANewerOne) {
    auto level = Number("level");
    level->SetValue(1);
    Answers answers;
    data->Save("Local", [&](auto&, auto& result) { answers.push_back("old " + result.ToString()); });
    level->SetValue(2);
    data->SaveImmediately("Local",
                          [&](auto&, auto& result) { answers.push_back("new " + result.ToString()); });
    EXPECT_EQ(answers, Answers{"new success"});
    FinishThreads();
    EXPECT_EQ(answers, (Answers{"new success", "old success"}));
    Start();
    EXPECT_EQ(Number("level")->Value(), 2);
}

TEST_F(DataTest, AClearedContainerStaysClear) {
    Number("level")->SetValue(1);
    EXPECT_TRUE(SaveNow());
    std::string late, cleared;
    data->Save("Local", [&](auto&, auto& result) { late = *result.ErrorCode(); });
    data->Clear("Local", [&](auto&, auto& result) { cleared = result.ToString(); });
    EXPECT_EQ(cleared, "success");
    FinishThreads();
    EXPECT_EQ(late, "cannot_save_data");
    EXPECT_FALSE(data->ContainsPropertyKey("level"));
    Number("other");
    data->SavePropertyImmediately("other");
    Start();
    EXPECT_FALSE(data->ContainsPropertyKey("level"));
    EXPECT_TRUE(data->ContainsPropertyKey("other"));
}

TEST_F(DataTest, TheServiceStopsWhenTheLastSaveHasEnded) {
    Number("level")->SetValue(1);
    data->Save("Local");
    auto isStopped = false;
    Core::Deinitialize([&] { isStopped = true; });
    EXPECT_FALSE(isStopped);
    FinishThreads();
    EXPECT_TRUE(isStopped);
    Start();
    EXPECT_EQ(Number("level")->Value(), 1);
}

TEST_F(DataTest, ListenersThatThrowKeepTheServiceNeitherFromSavingNorFromStopping) {
    auto fail = [](auto&&...) { throw std::runtime_error("listener"); };
    node.dataContainers[0]->savingMode = SavingMode::Aggresive;
    AddContainer().initializeAutomatically = false;
    Start();
    data->PropertyCreated.Add(fail);
    data->PropertyDeleted.Add(fail);
    data->ContainerEvents().ContainerInitializationSucceeded.Add(fail);
    auto isInitialized = false;
    data->InitializeDataContainer("Cloud", [&](auto&, auto& result) { isInitialized = result.IsSuccess(); });
    EXPECT_TRUE(isInitialized);

    auto level = Number("level");
    level->ValueChanged().Add(fail);
    level->SetValue(1);
    Start();
    EXPECT_EQ(Number("level")->Value(), 1);

    data->PropertyDeleted.Add(fail);
    data->ClearAll();
    EXPECT_FALSE(data->ContainsPropertyKey("level"));
    data->Deinitialized.Add(fail);
    auto isStopped = false;
    Core::Deinitialize([&] { isStopped = true; });
    EXPECT_TRUE(isStopped);
    Start();
    EXPECT_EQ(Number("level")->Value(), 0);
}

TEST_F(DataTest, RequestsWaitForTheRunningSaveAndShareOne) {
    Number("a"), Number("b");
    Answers answers;
    data->SaveEvents().SavingContainerFinished.Add(
        [&](auto& key, auto&) { answers.push_back(key + " written"); });
    data->Save("Local", [&](auto&, bool) { answers.push_back("first"); });
    data->SaveProperty("a", [&](auto& key, bool) { answers.push_back(key); });
    data->Save("Local", [&](auto&, bool) { answers.push_back("second"); });
    data->SaveProperty("b", [&](auto& key, bool) { answers.push_back(key); });
    FinishThreads();
    EXPECT_EQ(answers, (Answers{"Local written", "first"}));
    FinishThreads();
    EXPECT_EQ(answers, (Answers{"Local written", "first", "Local written", "a", "b", "second"}));
}

TEST_F(DataTest, AWindowJoinsRequests) {
    for (auto batcher : {"TaskSaveRequestBatcher", "RoutineSaveRequestBatcher"}) {
        node.saveRequestBatcherTypeName = batcher;
        node.dataContainers[0]->enableSaveBatching = true;
        node.dataContainers[0]->serializeOnThread = false;
        Start();
        int answers = 0;
        for (auto key : {"a", "b", "c"}) {
            Number(key);
            data->SaveProperty(key, [&](auto&, bool succeeded) { answers += succeeded; });
        }
        EXPECT_EQ(answers, 0) << batcher;
        app.Advance(60ms);
        EXPECT_EQ(answers, 3) << batcher;
        data->SaveProperty("a", [&](auto&, bool succeeded) { answers += succeeded; });
        EXPECT_TRUE(SaveNow());
        EXPECT_EQ(answers, 5 - 1) << batcher;
        app.Advance(60ms);
        EXPECT_EQ(answers, 4) << batcher;
        for (int i = 0; i < 4; ++i) {
            data->SaveProperty("a", [&](auto&, bool succeeded) { answers += succeeded; });
            app.Advance(20ms);
        }
        EXPECT_GT(answers, 4) << "requests that keep coming don't hold up the save";
    }
}

TEST_F(DataTest, AWindowCanBeMadeLongerWhileTheContainerRuns) {
    node.dataContainers[0]->enableSaveBatching = true;
    node.dataContainers[0]->serializeOnThread = false;
    Start();
    dynamic_cast<DataService&>(*data).ChangeDataContainerConfiguration("Local", {.SaveBatchingDuration = 1});
    Number("a");
    int answers = 0;
    data->SaveProperty("a", [&](auto&, bool succeeded) { answers += succeeded; });
    app.Advance(900ms);
    EXPECT_EQ(answers, 0);
    app.Advance(200ms);
    EXPECT_EQ(answers, 1);
}

// What goes wrong

TEST_F(DataTest, AFullDiskIsReported) {
    node.dataContainers[0]->dataContainerDefinitionHistory[0].providerTypeName = "HeldProvider";
    Start();
    Number("level")->SetValue(1);
    HeldProvider::fails = true;
    EXPECT_EQ(SaveNow().ErrorCode(), "cannot_save_data");
    DataOperationResult deleted;
    data->DeletePropertyAndSaveImmediately("level", [&](auto& result) { deleted = result; });
    EXPECT_FALSE(deleted);
    EXPECT_EQ(Number("level")->Value(), 1);
    HeldProvider::fails = false;
    EXPECT_TRUE(SaveNow());
    Start();
    EXPECT_EQ(Number("level")->Value(), 1);
}

TEST_F(DataTest, WhatAnUnavailableProviderShouldStoreStaysOnTheDevice) {
    node.dataContainers[0]->dataContainerDefinitionHistory[0].providerTypeName = "HeldProvider";
    HeldProvider::isAway = HeldProvider::fails = true;
    for (auto level : {1, 2}) {
        Start();
        EXPECT_FALSE(data->IsContainerAvailable("Local"));
        EXPECT_EQ(Number("level")->Value(), level - 1);
        Number("level")->SetValue(level);
        EXPECT_TRUE(SaveNow());
    }
}

TEST_F(DataTest, ASecondInitializationKeepsWhatIsNotSavedYet) {
    Number("level")->SetValue(1);
    SaveNow();
    Number("level")->SetValue(2);
    DataOperationResult result;
    data->InitializeDataContainer("Local", [&](auto&, auto& outcome) { result = outcome; });
    EXPECT_EQ(result.ErrorCode(), "cannot_save_data");
    EXPECT_EQ(Number("level")->Value(), 2);
}

TEST_F(DataTest, UnreadableDataIsKeptAndNeverOverwritten) {
    Number("level")->SetValue(1);
    EXPECT_TRUE(SaveNow());
    Store().SetString("chunk_0_0", "damaged");
    std::string corrupted;
    Start();
    EXPECT_FALSE(data->IsDataFormatCorrect("Local"));
    EXPECT_FALSE(data->IsContainerInitialized("Local"));
    Number("level")->SetValue(2);
    EXPECT_EQ(SaveNow().ErrorCode(), "cannot_save_data");
    app.NotifyPause(true);
    EXPECT_EQ(Store().GetString("chunk_0_0"), "damaged");
    auto dump = Utility::FileUtility::ReadTextFile(
        "DataContainerDump/StringSerializedDataContainer_2024-01-01T00:00:00.txt",
        Utility::TargetDirectory::PersistentDataPath);
    EXPECT_EQ(dump, "damaged");
}

TEST_F(DataTest, APropertyOfARemovedTypeIsKept) {
    data->GetProperty<NullableString>("who", "me", data->InternalContainerKey());
    SaveNow("Internal");
    auto removed = R"({"property":{"core_InstanceType":"Removed","storedValue":"me"},"version":0})";
    Store().SetString("who", removed);
    Start();
    EXPECT_FALSE(data->IsDataFormatCorrect("Internal"));
    SaveNow("Internal");
    EXPECT_EQ(Store().GetString("who"), removed);
}

TEST_F(DataTest, AnUnreadableStorageIsNoNewGame) {
    TestFolder folder;
    std::filesystem::create_directories(folder / "storage");  // a folder is in the way of the storage file
    TestApp other(folder);
    Start();
    EXPECT_FALSE(data->IsContainerInitialized("Local"));
    EXPECT_EQ(SaveNow().ErrorCode(), "cannot_save_data");
    EXPECT_TRUE(Number("level"));
    Core::Reset();
}

/// Fails to serialize while `refuses` is set.
struct StubbornSerializer : Serialization::BinaryDataSerializer {
    static inline bool refuses = false;
    std::string Serialize(const Type& type, const void* value) override {
        if (refuses) throw std::runtime_error("no");
        return BinaryDataSerializer::Serialize(type, value);
    }
    Task<std::string> SerializeOnThread(const Type&, const void*) override {
        return InBackground([]() -> std::string { throw std::runtime_error("no"); });
    }
};

TEST_F(DataTest, AFailedEncodingHoldsUpNothing) {
    TypeRegistry::Instance().Add<StubbornSerializer, Serialization::IDataSerializer>("StubbornSerializer");
    node.dataContainers[0]->dataContainerDefinitionHistory[0].dataSerializerTypeName = "StubbornSerializer";
    StubbornSerializer::refuses = true;
    Start();
    Number("level")->SetValue(3);
    std::string threaded;
    data->Save("Local", [&](auto&, auto& result) { threaded = result.ToString(); });
    FinishThreads();
    EXPECT_EQ(threaded, "serialization_error: Failed serialization for tag: '' with error: no\n");
    EXPECT_EQ(SaveNow().ErrorCode(), "serialization_error");
    StubbornSerializer::refuses = false;
    EXPECT_TRUE(SaveNow());
}

TEST_F(DataTest, OneUnusablePropertyHarmsNoOther) {
    struct Unknown {
        bool operator==(const Unknown&) const = default;
    };
    Number("level")->SetValue(1);
    EXPECT_TRUE(data->GetProperty<Unknown>("unknown"));
    data->GetProperty<int32_t>("a;b", 1, data->InternalContainerKey());
    data->GetProperty<int32_t>("good", 1, data->InternalContainerKey());
    data->GetProperty<int32_t>("tagged", 3, ContainerKey("Local"), "x;y");
    EXPECT_TRUE(SaveNow());
    EXPECT_TRUE(SaveNow("Internal"));
    Start();
    EXPECT_EQ(Number("level")->Value(), 1);
    EXPECT_EQ(Number("tagged")->Value(), 3);
    EXPECT_TRUE(data->ContainsPropertyKey("good"));
    EXPECT_FALSE(data->ContainsPropertyKey("a;b"));
}

// Deleting

TEST_F(DataTest, DeletedPropertiesAreGone) {
    AddContainer();
    Start();
    Number("a"), Number("b"), Number("c", "Cloud");
    SaveNow(), SaveNow("Cloud");
    Answers answers;
    auto note = [&](const DataOperationResult& result) {
        answers.push_back(result.ErrorCode().value_or("done"));
    };
    data->DeletePropertiesAndSaveImmediately({"a", "a"}, note);
    data->DeletePropertiesAndSaveImmediately({"a", "unknown"}, note);
    data->GetTemporaryProperty<int32_t>("temporary");
    data->DeletePropertiesAndSaveImmediately({"a", "temporary"}, note);
    EXPECT_TRUE(data->ContainsPropertyKey("a"));
    data->DeletePropertiesAndSaveImmediately({"a", "c"}, note);
    EXPECT_EQ(answers, (Answers{"property_not_found", "property_not_found", "container_not_found", "done"}));
    Start();
    EXPECT_FALSE(data->ContainsPropertyKey("a"));
    EXPECT_TRUE(data->ContainsPropertyKey("b"));
    EXPECT_FALSE(data->ContainsPropertyKey("c"));
}

TEST_F(DataTest, WhatIsDeletedOnlyFromMemoryComesBackUntilTheNextSave) {
    Number("a")->SetValue(1);
    SaveNow();
    Answers told;
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wdeprecated-declarations"
    data->PropertyRemoved.Add([&](auto& key) { told.push_back(key + " removed"); });
#pragma GCC diagnostic pop
    data->PropertyDeleted.Add([&](auto& key) { told.push_back(key + " deleted"); });
    data->DeletePropertyWithoutSave("a");
    EXPECT_EQ(told, (Answers{"a removed", "a deleted"}));
    Start();
    EXPECT_EQ(Number("a")->Value(), 1);
    data->DeletePropertyWithoutSave("a");
    SaveNow();
    Start();
    EXPECT_FALSE(data->ContainsPropertyKey("a"));
}

TEST_F(DataTest, ASaveDuringADeletionBringsNothingBack) {
    Number("a"), Number("b");
    SaveNow();
    auto isDeleted = false;
    data->DeletePropertyAndSave("a", [&](bool succeeded) { isDeleted = succeeded; });
    data->SavePropertyImmediately("a");
    for (int i = 0; i < 3; ++i) FinishThreads();
    EXPECT_TRUE(isDeleted);
    Start();
    EXPECT_FALSE(data->ContainsPropertyKey("a"));
    EXPECT_TRUE(data->ContainsPropertyKey("b"));
}

TEST_F(DataTest, WhoAsksForAPropertyDuringItsDeletionGetsANewOne) {
    Number("a")->SetValue(1), Number("b");
    SaveNow();
    data->DeletePropertyAndSave("a");
    EXPECT_EQ(Number("a")->Value(), 0);
    Number("a")->SetValue(2);
    for (int i = 0; i < 3; ++i) FinishThreads();
    EXPECT_EQ(Number("a")->Value(), 2);
    SaveNow();
    Start();
    EXPECT_EQ(Number("a")->Value(), 2);
}

TEST_F(DataTest, SavesAreReadableAfterTheWholeStorageWasCleared) {
    for (auto container : {"Local", "Internal"}) {
        Number("a", container)->SetValue(1);
        Number("b", container)->SetValue(1);
        EXPECT_TRUE(SaveNow(container));
        Store().DeleteAll();
        Number("a", container)->SetValue(2);
        data->SavePropertyImmediately("a");
        Start();
        EXPECT_EQ(Number("a", container)->Value(), 2);
        data->ClearAll();
    }
    EXPECT_EQ(log.Texts(LogLevel::Error), Answers());
}

TEST_F(DataTest, ClearingAnswersForAllContainers) {
    AddContainer().dataContainerDefinitionHistory[0].providerTypeName = "HeldProvider";
    Start();
    HeldProvider::fails = true;
    DataOperationResult result;
    data->ClearAll([&](auto& outcome) { result = outcome; });
    EXPECT_EQ(result.ErrorCode(), "combined_operation_failed");
    EXPECT_EQ(result.ErrorDetails(),
              "Failed to delete properties containers:\nContainer 'Cloud' failed to delete "
              "properties with error disk full\n");
    node.allowClear = false;
    Start();
    Number("a");
    data->ClearAll([&](auto& outcome) { result = outcome; });
    EXPECT_EQ(result.ErrorCode(), "invalid_operation");
    EXPECT_TRUE(data->ContainsPropertyKey("a"));
}

TEST_F(DataTest, TheRestartComesWhetherAnythingWasClearedOrNot) {
    node.saveAllDataOnDeinitialization = true;
    for (auto allowed : {false, true}) {
        node.allowClear = allowed;
        Start();
        Number("a")->SetValue(1);
        int starts = 0;
        std::string cleared;
        Core::InitializationSucceeded.Add([&] { ++starts; });
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wdeprecated-declarations"
        data->ClearAllAndReinitialize([&](bool succeeded) { cleared = succeeded ? "yes" : "no"; });
#pragma GCC diagnostic pop
        for (int frame = 0; frame < 5; ++frame) FinishThreads();
        data = Core::Data;
        EXPECT_EQ(starts, 1);
        EXPECT_EQ(cleared, allowed ? "yes" : "no");
        EXPECT_EQ(Number("a")->Value(), allowed ? 0 : 1);
    }
}

/// Starts after the save data, and as the test says.
struct LateService : AsyncCoreService {
    static inline std::function<bool()> start;
    static void Describe(TypeBuilder<LateService>& type) {
        type.With(RequiredServicesAttribute::Of<IDataService>())
            .With(ServiceInitializationConfigurationAttribute{true});
    }
    void Initialize(std::function<void(bool)> callback) override { callback(!start || start()); }
    void Deinitialize(std::function<void()> callback) override { callback(); }
};

TEST_F(DataTest, TheRestartComesAlsoAfterAStartThatFails) {
    TypeRegistry::Instance().InAssembly("Test");
    TypeRegistry::Instance().Add<LateService, AsyncCoreService>("LateService");
    int starts = 0;
    Answers cleared;
    LateService::start = [&] {
        if (++starts > 1) return true;
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wdeprecated-declarations"
        Core::Data->ClearAllAndReinitialize(
            [&](bool succeeded) { cleared.push_back(succeeded ? "yes" : "no"); });
#pragma GCC diagnostic pop
        return false;
    };
    Core::Deinitialize();
    Core::Initialize();
    for (int frame = 0; frame < 5; ++frame) FinishThreads();
    EXPECT_TRUE(Core::IsInitialized());
    EXPECT_EQ(starts, 2);
    EXPECT_EQ(cleared, Answers{"yes"});
    LateService::start = nullptr;
}

// Moving

TEST_F(DataTest, AMovedPropertyIsInOneContainerAtLeast) {
    AddContainer().dataContainerDefinitionHistory[0].providerTypeName = "HeldProvider";
    Start();
    Number("a")->SetValue(1);
    SaveNow();
    Start();
    HeldProvider::fails = true;
    EXPECT_EQ(Number("a", "Cloud")->Value(), 1);  // requesting the property from another container moves it
    EXPECT_FALSE(SaveNow());
    Start();
    EXPECT_EQ(Number("a")->Value(), 1);

    Start();
    HeldProvider::fails = false;
    Number("a", "Cloud")->SetValue(2);
    Answers written;
    data->SaveEvents().WillSaveContainer.Add([&](auto& key) { written.push_back(key); });
    int answers = 0;
    data->SaveAllImmediately([&](bool succeeded) { answers += succeeded; });
    EXPECT_EQ(written, (Answers{"Cloud", "Local"}));
    EXPECT_EQ(answers, 1);
    EXPECT_FALSE(Store().Has("chunk_0_0"));
    Start();
    EXPECT_EQ(Number("a", "Cloud")->Value(), 2);
    EXPECT_EQ(data->GetProperties("Local").size(), 0u);
}

TEST_F(DataTest, APropertyThatMovedBackLeavesNoOldCopy) {
    AddContainer();
    Start();
    Number("a")->SetValue(1);
    SaveNow();
    data->MoveProperties("Local", "Cloud");
    data->MoveProperties("Cloud", "Local");
    for (int i = 0; i < 5; ++i) FinishThreads();
    Number("a")->SetValue(2);
    EXPECT_TRUE(SaveNow());
    Start();
    EXPECT_EQ(data->GetProperty<int32_t>("a", 0, ContainerKey())->Value(), 2);
}

TEST_F(DataTest, ClearingAContainerKeepsWhatHasLeftIt) {
    AddContainer();
    Number("a")->SetValue(1);
    SaveNow();
    Start();
    Number("a", "Cloud");
    data->Clear("Local");
    Start();
    EXPECT_EQ(Number("a", "Cloud")->Value(), 1);
}

TEST_F(DataTest, ClearingAContainerForgetsWhatHasComeToIt) {
    AddContainer();
    Number("a")->SetValue(1);
    SaveNow();
    Start();
    Number("a", "Cloud");
    data->Clear("Cloud");
    Start();
    EXPECT_FALSE(data->ContainsPropertyKey("a"));
}

TEST_F(DataTest, TheConfigurationMovesAProperty) {
    Number("coins")->SetValue(5);
    SaveNow();
    auto& cloud = AddContainer();
    cloud.propertiesDefinitions = {{"coins", {}}};
    cloud.initializeAutomatically = false;
    Start();
    EXPECT_TRUE(SaveNow());  // the new container is not there yet: the old one keeps the value
    Start();
    EXPECT_EQ(Number("coins", "Cloud")->Value(), 5);
    data->InitializeDataContainer("Cloud");
    EXPECT_TRUE(SaveNow());
    EXPECT_FALSE(Store().Has("chunk_0_0"));
    Start();
    data->InitializeDataContainer("Cloud");
    EXPECT_EQ(Number("coins", "Cloud")->Value(), 5);
    EXPECT_EQ(log.Texts(LogLevel::Error), Answers());
    // Requested from the wrong container, the property stays where it is.
    EXPECT_EQ(Number("coins")->Value(), 5);
    EXPECT_EQ(data->GetProperties("Cloud").size(), 1u);
}

TEST_F(DataTest, AnOldCopyElsewhereNeverCounts) {
    Number("coins")->SetValue(1);
    SaveNow();
    auto copy = Store().GetString("chunk_0_0");
    AddContainer().propertiesDefinitions = {{"coins", {}}};
    Start();
    Number("coins", "Cloud")->SetValue(2);
    data->SaveAllImmediately();
    EXPECT_FALSE(Store().Has("chunk_0_0"));
    for (int order = 0; order < 2; ++order) {
        Store().SetString("chunk_0_0", copy);  // as if the program had ended between the two writes
        Store().SetString("dict_formatter_meta_0", "chunk_0_0");
        Start();
        EXPECT_EQ(Number("coins", "Cloud")->Value(), 2);
        EXPECT_TRUE(SaveNow());
        EXPECT_FALSE(Store().Has("chunk_0_0"));
        std::swap(node.dataContainers[0], node.dataContainers[1]);
    }
}

// Earlier forms

struct Doubling : ISmartPropertyConverter {
    std::shared_ptr<ISmartProperty> ConvertSmartProperty(std::shared_ptr<ISmartProperty> value) override {
        return std::make_shared<SmartProperty<int32_t>>(value->UntypedValue().As<int32_t>() * 2);
    }
};

TEST_F(DataTest, ConvertersBringOldValuesUpToDate) {
    TypeRegistry::Instance().Add<Doubling, ISmartPropertyConverter>("Doubling");
    auto& definitions = node.dataContainers[0]->propertiesDefinitions;
    definitions = {{"coins", {"Doubling"}}};
    Start();
    data->GetTemporaryProperty<int32_t>("coins");  // it becomes a stored one below
    Number("coins")->SetValue(5);
    SaveNow();
    definitions[0].converters = {"Doubling", "Doubling", "Doubling"};
    Start();
    EXPECT_EQ(Number("coins")->Value(), 20);
    SaveNow();
    definitions[0].converters.push_back("Unknown");
    for (int start = 0; start < 2; ++start) {  // what can't be converted now may be later
        Start();
        EXPECT_EQ(Number("coins")->Value(), 20);
        SaveNow();
    }
    definitions[0].converters.back() = "Doubling";
    Start();
    EXPECT_EQ(Number("coins")->Value(), 40);
}

TEST_F(DataTest, DataOfAnEarlierDefinitionIsTakenOver) {
    auto& history = node.dataContainers[0]->dataContainerDefinitionHistory;
    auto present = history[0];
    history[0].formatterTypeName = "Veltrane.Data.DictionaryContainerFormatter";
    history[0].dataSerializerTypeName = "Veltrane.Data.Serialization.JsonDataSerializer";
    Start();
    Number("level")->SetValue(7);
    SaveNow();
    EXPECT_TRUE(Store().Has("level"));
    history.push_back(present);
    Start();
    EXPECT_EQ(Number("level")->Value(), 7);
    EXPECT_FALSE(Store().Has("level"));
    EXPECT_TRUE(Store().Has("chunk_0_0"));
    EXPECT_EQ(log.Texts(LogLevel::Error), Answers());
}

/// A provider that uses another place in the same store.
class OldPlace : public PlayerPrefsDataProvider {
    std::string GetString(const std::string& key) const override {
        return PlayerPrefsDataProvider::GetString("old/" + key);
    }
    void SetString(const std::string& key, const std::string& value) override {
        PlayerPrefsDataProvider::SetString("old/" + key, value);
    }
    void DeleteKey(const std::string& key) override { PlayerPrefsDataProvider::DeleteKey("old/" + key); }
};

TEST_F(DataTest, EarlierDataNeverComesBackNorReplacesAnythingUnseen) {
    TypeRegistry::Instance().Add<OldPlace, IDataProvider>("OldPlace");
    auto& history = node.dataContainers[0]->dataContainerDefinitionHistory;
    auto present = history[0];
    history[0].providerTypeName = "OldPlace";
    Start();
    Number("level")->SetValue(7);
    SaveNow();
    history.push_back(present);
    Start();
    EXPECT_EQ(Number("level")->Value(), 7);

    Store().SetString("chunk_0_0", "damaged");  // the earlier data is still there, and all that is left
    Start();
    EXPECT_EQ(Number("level")->Value(), 7);
    EXPECT_EQ(Utility::FileUtility::ReadTextFile(
                  "DataContainerDump/StringSerializedDataContainer_2024-01-01T00:00:00.txt",
                  Utility::TargetDirectory::PersistentDataPath),
              "{\"chunk_0_0\":\"damaged\"}");

    data->DeletePropertyAndSaveImmediately("level");
    Start();
    EXPECT_FALSE(data->ContainsPropertyKey("level"));
}

TEST_F(DataTest, TheLatestOfTheEarlierDataCounts) {
    TypeRegistry::Instance().Add<OldPlace, IDataProvider>("OldPlace");
    auto& history = node.dataContainers[0]->dataContainerDefinitionHistory;
    auto second = history[0], third = history[0];
    history[0].providerTypeName = "OldPlace";
    third.formatterTypeName = "Veltrane.Data.DictionaryContainerFormatter";
    Start();
    Number("level")->SetValue(1);
    SaveNow();
    history.push_back(second);
    Start();
    Number("level")->SetValue(2);
    SaveNow();
    history.push_back(third);
    Start();
    EXPECT_EQ(Number("level")->Value(), 2);

    data->ClearAll();
    Start();
    EXPECT_FALSE(data->ContainsPropertyKey("level")) << "cleared data stays away";
}

/// Otherwise, nobody could read the data when the patch is gone.
TEST_F(DataTest, APatchDoesNotChangeHowAContainerIsStored) {
    Number("level")->SetValue(1);
    SaveNow();
    for (auto patch : {R"({"0":{"dataSerializerTypeName":"Veltrane.Data.Serialization.JsonDataSerializer"}})",
                       R"({"1":{"providerTypeName":"Veltrane.Data.PlayerPrefsDataProvider",
                           "formatterTypeName":"Veltrane.Data.DictionaryContainerFormatter"}})"}) {
        ConfigTools::ApplyPatch(R"({"data":{"dataContainers":{"0":{"savingMode":1,)"
                                R"("dataContainerDefinitionHistory":)" +
                                std::string(patch) + "}}}}");
        for (auto isPatched : {true, false}) {
            Start();
            EXPECT_EQ(log.Texts(LogLevel::Warning).size(), isPatched) << patch;
            log.Clear();
            auto& container =
                *Core::Config->GetConfigNode<Configuration::DataConfigNode>()->dataContainers[0];
            EXPECT_EQ(container.savingMode, isPatched ? SavingMode::Aggresive : SavingMode::Minimal);
            auto level = Number("level");
            EXPECT_EQ(level->Value(), 1) << patch;
            level->SetValue(2);
            EXPECT_TRUE(SaveNow());
            level->SetValue(1);
            EXPECT_TRUE(SaveNow());
            ConfigTools::DeleteLastConfigPatch();
        }
    }
    EXPECT_EQ(log.Texts(LogLevel::Error), Answers());
}

TEST_F(DataTest, ContainersThatOverwriteEachOtherAreNamed) {
    AddContainer().uniqueDataIdentifier = "0";
    Start();
    EXPECT_EQ(log.Texts(LogLevel::Error),
              Answers{"The data containers 'Local' and 'Cloud' have the same uniqueDataIdentifier '0'. They "
                      "overwrite each other's data."});
}

// Profiles

TEST_F(DataTest, EachProfileHasItsOwnData) {
    node.profiles = {{"Ann", ""}, {"Bob", "b"}};
    AddContainer().dataContainerDefinitionHistory[0].enableProfileSupport = false;
    Start();
    EXPECT_EQ(data->CurrentProfileKey(), "Ann");
    Number("level")->SetValue(1);
    Number("volume", "Cloud")->SetValue(9);
    auto switchTo = [&](const char* key) {
        data->SwitchProfile(key);
        app.Advance(100ms);
        data = Core::Data;
        EXPECT_EQ(data->CurrentProfileKey(), key);
    };
    switchTo("Bob");
    EXPECT_EQ(Number("level")->Value(), 0);
    EXPECT_EQ(Number("volume", "Cloud")->Value(), 9);
    Number("level")->SetValue(2);
    SaveNow();
    EXPECT_EQ(Store().GetString("b#dict_formatter_meta_0"), "chunk_0_0");
    EXPECT_TRUE(Store().Has("b#chunk_0_0"));
    switchTo("Ann");
    EXPECT_EQ(Number("level")->Value(), 1);

    std::string states;
    data->GetProfilesStates([&](bool, auto& all) {
        for (auto& state : all) states += state.Key + (state.IsEmpty ? " empty " : " used ");
    });
    EXPECT_EQ(states, "Ann used Bob used ");
    DataOperationResult cleared;
    data->ClearProfileData("Bob", [&](auto& result) { cleared = result; });
    EXPECT_TRUE(cleared);
    data->ClearProfileData("Ann", [&](auto& result) { cleared = result; });
    EXPECT_TRUE(Store().Has("dataServiceCurrentProfileId"));  // the container without profiles keeps its data
    EXPECT_TRUE(SaveNow());
    EXPECT_EQ(Store().GetString("dict_formatter_meta_0"), "chunk_0_0");
    switchTo("Bob");
    EXPECT_EQ(Number("level")->Value(), 0);
}

TEST_F(DataTest, WhoSwitchesAfterAClearGetsHisOwnData) {
    node.profiles = {{"Ann", ""}, {"Bob", "b"}};
    for (auto next : {"Bob", "Ann", "Bob"}) {
        Start();
        Number("level")->SetValue(1);
        data->ClearAll();
        data->SwitchProfile(next);
        app.Advance(100ms);
        data = Core::Data;
        Start();
        EXPECT_EQ(data->CurrentProfileKey(), next);
    }
}

// Saving modes

TEST_F(DataTest, PausingAndQuittingSaveAllButManualContainers) {
    AddContainer().savingMode = SavingMode::ManualOnly;
    Start();
    for (auto value : {1, 2}) {
        Number("level")->SetValue(value);
        Number("draft", "Cloud")->SetValue(value);
        value == 1 ? app.NotifyPause(true) : World::Current().NotifyQuit();
        Start();
        EXPECT_EQ(Number("level")->Value(), value);
        EXPECT_EQ(Number("draft", "Cloud")->Value(), 0);
    }
}

TEST_F(DataTest, AnAggressiveContainerSavesEachChange) {
    Number("loaded");
    SaveNow();
    node.dataContainers[0]->savingMode = SavingMode::Aggresive;
    Start();
    Number("loaded")->SetValue(1);
    Number("new")->SetValue(2);
    Number("unchanged");
    Start();
    EXPECT_TRUE(data->ContainsPropertyKey("unchanged"));
    EXPECT_EQ(Number("loaded")->Value(), 1);
    EXPECT_EQ(Number("new")->Value(), 2);
    auto patch = Veltrane::Serialization::Json::GetPropertyTreeFromJson(
        "{\"data\":{\"dataContainers\":{\"0\":{\"savingMode\":0}}}}");
    Core::Config->Update(*patch);
    Number("loaded")->SetValue(3);
    Start();
    EXPECT_EQ(Number("loaded")->Value(), 1);
}

TEST_F(DataTest, AContainerThatAPatchAddsSavesAtOnce) {
    auto patch = Veltrane::Serialization::Json::GetPropertyTreeFromJson(
        R"({"data":{"defaultDataContainerKey":"New","dataContainers":{"1":{"key":"New",
            "uniqueDataIdentifier":"7","dataContainerDefinitionHistory":{"0":{
            "providerTypeName":"Veltrane.Data.PlayerPrefsDataProvider",
            "formatterTypeName":"Veltrane.Data.StringContainerToDictionaryProviderFormatter"}}}}}})");
    Core::Config->Update(*patch);
    data->GetProperty<int32_t>("coins")->SetValue(5);
    app.NotifyPause(true);
    EXPECT_EQ(Store().GetString("dict_formatter_meta_7"), "chunk_7_0");
}

}  // namespace
}  // namespace Veltrane::Data
