import ExpoModulesCore

/// Tells the extension's view controller, which alone can end the extension.
public class ShareWindowModule: Module {
  public func definition() -> ModuleDefinition {
    Name("ShareWindow")

    Function("close") {
      DispatchQueue.main.async {
        NotificationCenter.default.post(name: Notification.Name("CloseShareWindow"), object: nil)
      }
    }
  }
}
