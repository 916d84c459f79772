import UIKit

/// Answers the system, which asks for the app's commands at each key that is pressed.
@MainActor
enum HardwareKeys {
  private static let arrows = [
    "ArrowUp": UIKeyCommand.inputUpArrow,
    "ArrowDown": UIKeyCommand.inputDownArrow,
  ]
  private static let returnKey = "\r"

  private static var commands: [UIKeyCommand] = []
  private static var tell: ([String: Any?]) -> Void = { _ in }
  fileprivate static weak var focused: UIResponder?

  static func listen(_ commands: [KeyCommand], tell: @escaping ([String: Any?]) -> Void) {
    self.commands = commands.map { describe($0) }
    self.tell = tell
    // The share window listens for none, and has no application to ask.
    if !commands.isEmpty { joinResponders() }
  }

  /// The app's delegate is asked last, whatever has the focus. Its class is made with the native project, so it learns the
  /// answer here; a second time changes nothing.
  private static func joinResponders() {
    guard
      let delegate = UIApplication.shared.delegate,
      let answer = class_getInstanceMethod(UIResponder.self, #selector(getter: UIResponder.hardwareKeyCommands))
    else { return }
    class_addMethod(
      object_getClass(delegate),
      #selector(getter: UIResponder.keyCommands),
      method_getImplementation(answer),
      method_getTypeEncoding(answer)
    )
  }

  private static func describe(_ command: KeyCommand) -> UIKeyCommand {
    var modifiers: UIKeyModifierFlags = []
    if command.command { modifiers.insert(.command) }
    if command.alternate { modifiers.insert(.alternate) }
    let described = UIKeyCommand(
      input: arrows[command.input] ?? command.input,
      modifierFlags: modifiers,
      action: #selector(UIResponder.pressHardwareKey(_:))
    )
    described.discoverabilityTitle = command.title
    // Otherwise a text field would keep Tab, Return and the arrows.
    described.wantsPriorityOverSystemBehavior = true
    return described
  }

  fileprivate static func findCommands() -> [UIKeyCommand] {
    if commands.isEmpty || !isAppInFront { return [] }
    focused = nil
    UIApplication.shared.sendAction(#selector(UIResponder.tellFocus), to: nil, from: nil, for: nil)
    guard let field = focused as? UITextInput else { return commands }
    // An input method composes with the same keys.
    if field.markedTextRange != nil { return [] }
    // What is no field of several lines, such as a search, has its own use for Return.
    return field is UITextView ? commands : commands.filter { $0.input != returnKey }
  }

  /// Dialogs lie over the app in the same window, and are not to be left by a command.
  private static var isAppInFront: Bool {
    guard
      let window = UIApplication.shared.delegate?.window ?? nil,
      let app = window.rootViewController?.view
    else { return false }
    let middle = CGPoint(x: window.bounds.midX, y: window.bounds.midY)
    return window.hitTest(middle, with: nil)?.isDescendant(of: app) ?? false
  }

  fileprivate static func press(_ command: UIKeyCommand) {
    let arrow = arrows.first { $0.value == command.input }
    tell([
      "input": arrow?.key ?? command.input,
      "command": command.modifierFlags.contains(.command),
      "alternate": command.modifierFlags.contains(.alternate),
    ])
  }
}

extension UIResponder {
  @objc fileprivate var hardwareKeyCommands: [UIKeyCommand]? { HardwareKeys.findCommands() }

  @objc fileprivate func pressHardwareKey(_ command: UIKeyCommand) {
    HardwareKeys.press(command)
  }

  /// Reaches what has the focus, for which the system can't be asked.
  @objc fileprivate func tellFocus() {
    HardwareKeys.focused = self
  }
}
