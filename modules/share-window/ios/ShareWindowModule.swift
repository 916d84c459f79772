import ExpoModulesCore

/// Tells the extension's view controller, which alone can show what the script has drawn, and end the extension.
public class ShareWindowModule: Module {
  public func definition() -> ModuleDefinition {
    Name("ShareWindow")

    Function("uncover") {
      tell("UncoverShareWindow")
    }

    Function("close") {
      tell("CloseShareWindow")
    }
  }
}

private func tell(_ name: String) {
  DispatchQueue.main.async {
    NotificationCenter.default.post(name: Notification.Name(name), object: nil)
  }
}
