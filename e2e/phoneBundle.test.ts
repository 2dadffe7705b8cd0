import assert from 'node:assert/strict';
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { createRequire } from 'node:module';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { after, test } from 'node:test';
import vm from 'node:vm';
import { expo, expoEnvironment, node } from '../scripts/run.mjs';

const folder = mkdtempSync(join(tmpdir(), 'kestrava-bundle-'));
after(() => rmSync(folder, { recursive: true }));

/** Makes the script as Gradle does, before it becomes bytecode. */
function bundle() {
  const [script, map] = [join(folder, 'index.js'), join(folder, 'index.map')];
  const options = ['--platform', 'android', '--dev', 'false', '--minify', 'false', '--entry-file', 'index.ts'];
  const env = { ...expoEnvironment, EXPO_PUBLIC_AT_REST_BASE_KEY: 'none' };
  node([...expo, 'export:embed', ...options, '--bundle-output', script, '--sourcemap-output', map], env);
  const code = readFileSync(script, 'utf8');
  // The last sources are the modules, in the order of their numbers.
  const { sources }: { sources: string[] } = JSON.parse(readFileSync(map, 'utf8'));
  return { code, modules: sources.slice(-(code.match(/^__d\(/gm) ?? []).length) };
}

/** Plays whatever is native: all that a library looks for in it is there, and can be called. */
function native(members: Record<string, unknown> = {}): object {
  return new Proxy(() => {}, {
    get(_, name) {
      if (typeof name === 'symbol') return name === Symbol.toPrimitive ? () => 0 : undefined;
      members[name] ??= native();
      return members[name];
    },
    apply: () => native(),
    construct: () => native(),
  });
}

/** As much of a phone as modules ask for while they load. No timer goes off. */
function createPhone() {
  class EventEmitter {
    addListener() {}
  }
  const { version } = createRequire(import.meta.url)('react-native-nitro-modules/package.json');
  return vm.createContext({
    console: { ...console, warn() {} },
    TextEncoder,
    setTimeout: () => 1,
    clearTimeout() {},
    nativeModuleProxy: native(),
    nativeFabricUIManager: native(),
    NitroModulesProxy: native({ version }),
    RN$registerCallableModule() {},
    expo: {
      modules: native(),
      EventEmitter,
      NativeModule: EventEmitter,
      SharedObject: EventEmitter,
      SharedRef: EventEmitter,
    },
  });
}

test("each of the app's modules loads in the phone's bundle", () => {
  const { code, modules } = bundle();
  const phone = createPhone();
  vm.runInContext(code, phone);
  const faults = modules.flatMap((name, id) => {
    if (!name.startsWith('/src/') || !/\.tsx?$/.test(name)) return [];
    try {
      phone.__r.unguarded(id);
      return [];
    } catch (error) {
      return `${name}: ${(error as Error).stack}`;
    }
  });
  assert(modules.includes('/src/shell/App.tsx'));
  assert.deepEqual(faults, []);
});
