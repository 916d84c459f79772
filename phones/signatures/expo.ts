/*
 * Reads the module definitions that Expo packages write in Kotlin and turns them into plain data:
 * which functions, properties, events, classes and views each module has, and with which
 * parameters. Expo's autolinking tool names the packages and their module classes, the class is
 * searched for in the Kotlin files, and its definition block is cut out by counting brackets. This
 * is matching of text and no real parser, so it relies on the usual way such definitions are
 * written.
 */
import { execFileSync } from 'node:child_process';
import { readFileSync } from 'node:fs';
import path from 'node:path';

import { listFiles } from './files';

export type Member = { kind: string; name?: string; args: string[] };
export type Definition = { members: Member[]; classes: Record<string, Definition>; views: Definition[] };

/**
 * Ends at the first bracket after the word, with type arguments skipped; the second group tells
 * whether a head in round brackets or at once a body follows.
 */
const MEMBER =
  /\b(AsyncFunction|Function|Property|Constant|Constants|StaticFunction|StaticAsyncFunction|Constructor|Class|View|Events|Prop)\b\s*(?:<[^(]*>)?\s*([({])/g;

/** Where the bracket at `start` is closed. */
function findEnd(source: string, start: number): number {
  // Just the kind of bracket found at start is counted. Those in quoted text or line comments
  // don't count, and one that is never closed reaches to the end of the source.
  const [open, close] = source[start] === '(' ? '()' : '{}';
  let depth = 0;
  let isQuoted = false;
  for (let index = start; index < source.length; index++) {
    const char = source[index];
    if (isQuoted && char === '\\') index++;
    else if (char === '"') isQuoted = !isQuoted;
    else if (isQuoted) continue;
    else if (source.startsWith('//', index)) index = source.indexOf('\n', index);
    else if (char === open) depth++;
    else if (char === close && --depth === 0) return index;
  }
  return source.length;
}

/**
 * Splits at commas outside of angle and round brackets: "a: Map<String, Int>, b: Int" gives "a:
 * Map<String, Int>" and "b: Int".
 */
function splitParameters(text: string): string[] {
  const parameters = [''];
  let depth = 0;
  for (const char of text) {
    if ('<('.includes(char)) depth++;
    if ('>)'.includes(char)) depth--;
    if (char === ',' && !depth) parameters.push('');
    else parameters[parameters.length - 1] += char;
  }
  return parameters.map((parameter) => parameter.trim()).filter(Boolean);
}

/** What stands before the arrow of a function's body, unless that arrow belongs to a later statement. */
function findParameters(body: string): string[] {
  // Without an arrow the head is empty, and so is the list of parameters.
  const head = body.slice(0, Math.max(0, body.indexOf('->')));
  // " x: Int, y: Int " passes as a list. A brace or a val, when or if before the arrow means that
  // the arrow belongs to something further down in the body.
  const isList = /^\s*(return@\w+\s+)?[\w$]+\s*(:|,|$)/.test(head) && !/[{}]|\b(val|when|if)\b/.test(head);
  return isList ? splitParameters(head.replace(/return@\w+/, '').replace(/\s+/g, ' ')) : [];
}

function readDefinition(source: string): Definition {
  const definition: Definition = { members: [], classes: {}, views: [] };
  // A global pattern remembers its position. Nested definitions are read by recursion, so each
  // call needs a pattern of its own.
  const pattern = new RegExp(MEMBER);
  for (let match = pattern.exec(source); match; match = pattern.exec(source)) {
    const kind = match[1]!;
    let position = pattern.lastIndex - 1;
    let head = '';
    if (match[2] === '(') {
      const end = findEnd(source, position);
      head = source.slice(position + 1, end);
      position = end + 1;
    }
    // For AsyncFunction("save") { uri: Uri -> ... } the head is "save" with its quotes, and the
    // body is what stands between the braces.
    const opening = /^\s*(?:Coroutine\s*)?\{/.exec(source.slice(position, position + 200))?.[0];
    let body = '';
    if (opening) {
      const start = position + opening.length - 1;
      const end = findEnd(source, start);
      body = source.slice(start + 1, end);
      // The search goes on behind the body, otherwise the members of a class or view would be
      // listed in the outer definition as well.
      pattern.lastIndex = end + 1;
    }
    const name = /"([^"]+)"/.exec(head)?.[1];
    if (kind === 'Class') {
      const className = name ?? /(\w+)::class/.exec(head)?.[1];
      if (className) definition.classes[className] = readDefinition(body);
    } else if (kind === 'View') definition.views.push(readDefinition(body));
    else if (kind === 'Events') {
      const events = [...head.matchAll(/"([^"]+)"/g)].map((event) => event[1]!);
      definition.members.push({ kind, args: events });
    } else {
      // A function given by name: its parameters stand elsewhere.
      const reference = kind !== 'Constructor' && /::(\w+)/.exec(head)?.[1];
      // Function("x", this::run) gets the argument "?run"; the question mark tells such a
      // reference from a real parameter.
      definition.members.push({ kind, name, args: reference ? [`?${reference}`] : findParameters(body) });
    }
  }
  return definition;
}

/**
 * The name is either quoted in Name(...), or a constant whose val is looked up in the same source.
 * Where neither is found, the class name serves.
 */
function findModuleName(source: string, className: string): string {
  const given = /\bName\(([^)]+)\)/.exec(source)?.[1];
  if (!given) return className;
  if (given.startsWith('"')) return given.slice(1, -1);
  return new RegExp(`val ${given}\\s*(?::\\s*String)?\\s*=\\s*"([^"]+)"`).exec(source)?.[1] ?? className;
}

type Found = { modules: { projects?: { sourceDir: string; modules?: { classifier: string }[] }[] }[] };

/** Expo's modules, from their definitions in Kotlin; those for iOS declare the same. */
export function readExpoSignatures(root: string): Record<string, Definition> {
  const tool = path.join(root, 'node_modules/expo-modules-autolinking/bin/expo-modules-autolinking.js');
  const args = [tool, 'resolve', '--platform', 'android', '--json'];
  const found: Found = JSON.parse(execFileSync(process.execPath, args, { cwd: root, encoding: 'utf8' }));
  const signatures: Record<string, Definition> = {};
  for (const { sourceDir, modules = [] } of found.modules.flatMap(({ projects = [] }) => projects)) {
    const files = listFiles(sourceDir, (file) => file.endsWith('.kt'));
    const sources = files.map((file) => readFileSync(file, 'utf8'));
    for (const { classifier } of modules) {
      // Of a classifier such as a.b.CameraModule the last part is the class.
      const className = classifier.split('.').at(-1)!;
      const source = sources.find((text) => new RegExp(`class ${className}\\b`).test(text));
      if (!source) continue;
      const start = source.indexOf('{', source.search(/ModuleDefinition\s*\{/));
      const definition = source.slice(start + 1, findEnd(source, start));
      signatures[findModuleName(source, className)] = readDefinition(definition);
    }
  }
  return signatures;
}
