import { tsImport } from 'tsx/esm/api';

// Worker threads start without the TypeScript loader.
await tsImport('./engine.mts', import.meta.url);
