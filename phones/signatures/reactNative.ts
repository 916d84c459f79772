/*
 * Collects what native modules declare in their typed JavaScript sources: methods, events and the
 * type aliases these use. It goes through the installed packages, finds the folder in which each
 * keeps such declarations, and gives the fitting files to the parsers of React Native's code
 * generator. The result is keyed by module name; if two files declare the same name, the later one
 * stays.
 */
import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import path from 'node:path';

import { listFiles } from './files';

/** A type as React Native's parsers describe it. */
export type Declared = {
  name: string;
  optional?: boolean;
  typeAnnotation?: Annotation;
};
export type Annotation = {
  type: string;
  name?: string;
  typeAnnotation?: Annotation;
  elementType?: Annotation;
  properties?: Declared[];
  params?: Declared[];
  returnTypeAnnotation?: Annotation;
};
export type Aliases = Record<string, Annotation>;
export type ModuleSignature = {
  aliases: Aliases;
  methods: Record<string, Annotation>;
  events: string[];
};

type Parsed = {
  type: string;
  moduleName: string;
  aliasMap: Aliases;
  spec: { methods: Required<Declared>[]; eventEmitters?: Declared[] };
};
type Parser = new () => { parseString(source: string, file: string): { modules: Record<string, Parsed> } };

/**
 * Folders whose names begin with @ hold packages one level deeper. Names with a leading dot, such
 * as .bin, are no packages.
 */
function listPackages(packages: string): string[] {
  const names = readdirSync(packages).filter((name) => !name.startsWith('.'));
  return names.flatMap((name) =>
    name.startsWith('@')
      ? readdirSync(path.join(packages, name)).map((inner) => path.join(packages, name, inner))
      : path.join(packages, name),
  );
}

/** Where a package declares what its native half offers. */
function findSourceFolder(folder: string): string | undefined {
  // React Native's own declarations lie in a fixed folder; other packages name theirs in
  // codegenConfig. A package without that setting gives undefined and is dropped later.
  if (path.basename(folder) === 'react-native') return path.join(folder, 'src/private');
  const file = path.join(folder, 'package.json');
  const { codegenConfig } = existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : {};
  return codegenConfig?.jsSrcsDir && path.join(folder, codegenConfig.jsSrcsDir);
}

/** Native modules of React Native and of community packages, read by React Native's own parsers. */
export function readSignatures(root: string, platform: string): Record<string, ModuleSignature> {
  const packages = path.join(root, 'node_modules');
  // Loads the parsers as React Native itself would, so that they are found even if they are
  // installed beneath it and have its version.
  const load = createRequire(path.join(packages, 'react-native/package.json'));
  const { FlowParser } = load('@react-native/codegen/lib/parsers/flow/parser') as { FlowParser: Parser };
  const { TypeScriptParser } = load('@react-native/codegen/lib/parsers/typescript/parser') as {
    TypeScriptParser: Parser;
  };

  const readModules = (file: string): Parsed[] => {
    const source = readFileSync(file, 'utf8');
    // Saves parsing files that never mention the registry through which native modules are
    // fetched.
    if (!source.includes('TurboModuleRegistry')) return [];
    const parser = file.endsWith('.js') ? new FlowParser() : new TypeScriptParser();
    return Object.values(parser.parseString(source, file).modules);
  };

  const otherSystem = platform === 'android' ? /IOS\.js$/ : /Android\.js$/;
  // NativeFoo.ts fits, NativeFoo.d.ts doesn't. For Android NativeFooIOS.js is left out too, and
  // for iOS NativeFooAndroid.js.
  const isWanted = (file: string) =>
    /\/Native[^/]*(?<!\.d)\.(js|ts|tsx)$/.test(file) && !otherSystem.test(file);
  const folders = listPackages(packages).map(findSourceFolder);
  const modules = folders
    .filter((folder): folder is string => !!folder && existsSync(folder))
    .flatMap((folder) => listFiles(folder, isWanted))
    .flatMap(readModules)
    .filter(({ type }) => type === 'NativeModule');
  return Object.fromEntries(
    modules.map(({ moduleName, aliasMap, spec }) => [
      moduleName,
      {
        aliases: aliasMap,
        methods: Object.fromEntries(spec.methods.map(({ name, typeAnnotation }) => [name, typeAnnotation])),
        events: (spec.eventEmitters ?? []).map(({ name }) => name),
      },
    ]),
  );
}
