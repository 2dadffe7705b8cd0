import { NativeEventEmitter, NativeModules } from 'react-native';

/** One of the app's own native modules. A build may lack the module or a method of it: call with `?.`. */
export function nativeModule<Module extends object>(name: string): Partial<Module> {
  return NativeModules[name] ?? {};
}

export const hasNativeModule = (name: string): boolean => NativeModules[name] != null;

/** Listens to an event of a native module; nothing comes where the module is missing. */
export function onNativeEvent<Payload>(name: string, event: string, listener: (payload: Payload) => void) {
  if (!hasNativeModule(name)) return () => {};
  const subscription = new NativeEventEmitter(NativeModules[name]).addListener(
    event,
    listener as (payload: unknown) => void,
  );
  return () => subscription.remove();
}
