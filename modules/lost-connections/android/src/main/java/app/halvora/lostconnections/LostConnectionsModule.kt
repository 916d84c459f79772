package app.halvora.lostconnections

import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition

class LostConnectionsModule : Module() {
  override fun definition() = ModuleDefinition {
    Name("LostConnections")

    Function("closeOlder") { milliseconds: Double ->
      Connections.closeOlder(milliseconds.toLong())
    }
  }
}
