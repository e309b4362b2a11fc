#pragma once

#include "sdk/data/IDataService.h"

namespace Veltrane::Data {

class DataService : public AsyncCoreService, public IDataService {
public:
    static void Describe(TypeBuilder<DataService>& type);

    ContainerKey DefaultContainerKey() const override;
    ContainerKey DefaultLocalContainerKey() const override;
    ContainerKey DefaultCloudContainerKey() const override;
    ContainerKey InternalContainerKey() const override;

protected:
    void Initialize(std::function<void(bool succeeded)> callback) override;
    void Deinitialize(std::function<void()> callback) override;
    Properties& Registry() override { return properties; }

private:
    std::shared_ptr<Configuration::DataConfigNode> node;
    Properties properties;
};

}  // namespace Veltrane::Data
