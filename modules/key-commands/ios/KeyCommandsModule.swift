import ExpoModulesCore

public class KeyCommandsModule: Module {
  public func definition() -> ModuleDefinition {
    Name("KeyCommands")

    Events("press")

    AsyncFunction("listen") { (commands: [KeyCommand]) in
      DispatchQueue.main.async { [weak self] in
        HardwareKeys.listen(commands) { press in
          self?.sendEvent("press", press)
        }
      }
    }

    // The app's delegate outlives a restart of the script.
    OnDestroy {
      DispatchQueue.main.async {
        HardwareKeys.listen([]) { _ in }
      }
    }
  }
}
