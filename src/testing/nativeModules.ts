/**
 * The phone behind its libraries. Tests that import this run the libraries themselves; only what these call on a phone
 * is played, and behaves as the libraries' native code does. So a wrong method, unit or option fails as it would there.
 */

export type Native = Record<string, unknown>;

/** Every call that crossed the border to the phone: `[module.method, ...arguments]`. */
const mockCalls: unknown[][] = [];
const mockModules: Record<string, Native> = {};

jest.mock('expo-modules-core', () => ({
  ...jest.requireActual('expo-modules-core'),
  requireNativeModule: (name: string) => (name === 'ExpoGo' ? null : (mockModules[name] ?? {})),
  requireOptionalNativeModule: (name: string) => mockModules[name] ?? null,
}));
jest.unmock('expo-notifications');

export { mockCalls as calls, mockModules as nativeModules };

/** A native module whose methods note their calls and answer what is given. */
export function play(name: string, answers: Record<string, unknown>): void {
  const module: Native = { addListener: () => ({ remove() {} }), removeListeners() {} };
  for (const [method, answer] of Object.entries(answers)) {
    module[method] = (...args: unknown[]) => {
      mockCalls.push([`${name}.${method}`, ...args]);
      return typeof answer === 'function' ? answer(...args) : answer;
    };
  }
  mockModules[name] = module;
}

export const called = (method: string): unknown[][] =>
  mockCalls.filter(([name]) => name === method).map(([, ...args]) => args);

/** Time for what runs on its own: events from the phone, and the work that they cause. */
export const settle = () => new Promise((resolve) => setTimeout(resolve, 20));

// These are read by other libraries, too.
mockModules.ExponentConstants = { executionEnvironment: 'bare', manifest: {} };
mockModules.ExpoApplication = { androidId: 'a1b2' };
mockModules.ExpoFetchModule = { NativeRequest: class {}, NativeResponse: class {} };
