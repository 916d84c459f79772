import ExpoModulesCore

struct KeyCommand: Record {
  @Field
  var input: String = ""

  @Field
  var command: Bool = false

  @Field
  var alternate: Bool = false

  @Field
  var title: String?
}
