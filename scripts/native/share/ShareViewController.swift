internal import Expo
import React
import ReactAppDependencyProvider
import UIKit
import UniformTypeIdentifiers

/// The window that other apps open to hand something over.
@objc(ShareViewController)
class ShareViewController: UIViewController {
  private var reactNativeDelegate: ExpoReactNativeFactoryDelegate?
  private var reactNativeFactory: RCTReactNativeFactory?
  private let cover = UIView()
  /// Where the files lie until the script takes them.
  private let copies = FileManager.default.temporaryDirectory.appendingPathComponent(UUID().uuidString)

  override func viewDidLoad() {
    super.viewDidLoad()
    view.backgroundColor = .systemBackground
    // A swipe would end the window and leave its process, with all that it holds.
    isModalInPresentation = true
    // As in the app: a logout would not reach what is kept here.
    URLCache.shared = URLCache(memoryCapacity: 0, diskCapacity: 0, directory: nil)
    NotificationCenter.default.addObserver(
      self, selector: #selector(close), name: Notification.Name("CloseShareWindow"), object: nil)
    NotificationCenter.default.addObserver(
      self, selector: #selector(uncover), name: Notification.Name("UncoverShareWindow"), object: nil)
    addCover()
    Task { @MainActor in
      show(items: await readItems())
    }
  }

  @objc private func close() {
    extensionContext?.completeRequest(returningItems: nil) { [copies = self.copies] _ in
      try? FileManager.default.removeItem(at: copies)
      // Nothing else frees the script's memory, and the system may open the next window in the same process.
      _exit(0)
    }
  }

  /// Stands until the script has something to show: the files may have to come from iCloud first.
  private func addCover() {
    let item = UINavigationItem()
    item.leftBarButtonItem = UIBarButtonItem(barButtonSystemItem: .cancel, target: self, action: #selector(close))
    let bar = UINavigationBar()
    bar.items = [item]
    let indicator = UIActivityIndicatorView(style: .large)
    indicator.startAnimating()

    cover.backgroundColor = .systemBackground
    cover.frame = view.bounds
    cover.autoresizingMask = [.flexibleWidth, .flexibleHeight]
    view.addSubview(cover)
    for part in [bar, indicator] as [UIView] {
      part.translatesAutoresizingMaskIntoConstraints = false
      cover.addSubview(part)
    }
    NSLayoutConstraint.activate([
      bar.topAnchor.constraint(equalTo: cover.safeAreaLayoutGuide.topAnchor),
      bar.leadingAnchor.constraint(equalTo: cover.leadingAnchor),
      bar.trailingAnchor.constraint(equalTo: cover.trailingAnchor),
      indicator.centerXAnchor.constraint(equalTo: cover.centerXAnchor),
      indicator.centerYAnchor.constraint(equalTo: cover.centerYAnchor),
    ])
  }

  @objc private func uncover() {
    cover.removeFromSuperview()
  }

  private func show(items: [[String: String]]) {
    let delegate = ShareWindowDelegate()
    let factory = ExpoReactNativeFactory(delegate: delegate)
    delegate.dependencyProvider = RCTAppDependencyProvider()
    reactNativeDelegate = delegate
    reactNativeFactory = factory

    let root = factory.rootViewFactory.view(
      withModuleName: "__COMPONENT__", initialProperties: ["items": items])
    root.translatesAutoresizingMaskIntoConstraints = false
    view.insertSubview(root, at: 0)
    // React Native knows nothing of the keyboard here: the window ends above it.
    let keyboard = view.keyboardLayoutGuide
    if #available(iOS 17.0, *) { keyboard.usesBottomSafeArea = false }
    NSLayoutConstraint.activate([
      root.topAnchor.constraint(equalTo: view.topAnchor),
      root.leadingAnchor.constraint(equalTo: view.leadingAnchor),
      root.trailingAnchor.constraint(equalTo: view.trailingAnchor),
      root.bottomAnchor.constraint(equalTo: keyboard.topAnchor),
    ])
  }

  private func readItems() async -> [[String: String]] {
    let inputs = extensionContext?.inputItems.compactMap { $0 as? NSExtensionItem } ?? []
    var items: [[String: String]] = []
    for provider in inputs.flatMap({ $0.attachments ?? [] }) {
      if let text = await readText(provider) {
        items.append(text)
      } else {
        items.append(await readFile(provider))
      }
    }
    return items
  }

  /// Nothing for a file, also for one that holds text.
  private func readText(_ provider: NSItemProvider) async -> [String: String]? {
    if provider.hasItemConformingToTypeIdentifier(UTType.fileURL.identifier) { return nil }
    for type in [UTType.url, UTType.plainText] where provider.hasItemConformingToTypeIdentifier(type.identifier) {
      let item = try? await provider.loadItem(forTypeIdentifier: type.identifier)
      if let url = item as? URL, url.isFileURL { return nil }
      if let text = (item as? URL)?.absoluteString ?? item as? String {
        return ["type": "text", "value": text]
      }
    }
    return nil
  }

  private func readFile(_ provider: NSItemProvider) async -> [String: String] {
    let folder = copies.appendingPathComponent(UUID().uuidString)
    return await withCheckedContinuation { continuation in
      provider.loadFileRepresentation(forTypeIdentifier: UTType.data.identifier) { url, _ in
        let name = url?.lastPathComponent ?? provider.suggestedName ?? ""
        let copy = folder.appendingPathComponent(name)
        do {
          guard let url else { throw CocoaError(.fileNoSuchFile) }
          // The system takes its own copy away when this ends.
          try FileManager.default.createDirectory(at: folder, withIntermediateDirectories: true)
          try FileManager.default.copyItem(at: url, to: copy)
        } catch {
          // The window finds nothing there, and names the file.
        }
        continuation.resume(returning: ["type": "media", "value": copy.absoluteString, "name": name])
      }
    }
  }
}

class ShareWindowDelegate: ExpoReactNativeFactoryDelegate {
  override func sourceURL(for bridge: RCTBridge) -> URL? {
    bridge.bundleURL ?? bundleURL()
  }

  override func bundleURL() -> URL? {
#if DEBUG
    return RCTBundleURLProvider.sharedSettings().jsBundleURL(forBundleRoot: ".expo/.virtual-metro-entry")
#else
    // That of the app, in whose PlugIns folder the extension lies.
    return Bundle.main.bundleURL
      .deletingLastPathComponent()
      .deletingLastPathComponent()
      .appendingPathComponent("main.jsbundle")
#endif
  }
}
