import { NativeEventEmitter, NativeModules } from 'react-native';
import { standInEvents, standIns } from './libraries';

/**
 * One of the app's own native modules, or what stands in for it. A build may lack the module or a method of it: call
 * with `?.`.
 */
export function nativeModule<Module extends object>(name: string): Partial<Module> {
  return NativeModules[name] ?? standIns[name] ?? {};
}

export const hasNativeModule = (name: string): boolean => (NativeModules[name] ?? standIns[name]) !== undefined;

/** Listens to an event of a native module; nothing comes where neither it nor a stand-in is there. */
export function onNativeEvent<Payload>(name: string, event: string, listener: (payload: Payload) => void): () => void {
  const onPayload = listener as (payload: unknown) => void;
  if (NativeModules[name] == null) return standInEvents[event]?.(onPayload) ?? (() => {});
  const subscription = new NativeEventEmitter(NativeModules[name]).addListener(event, onPayload);
  return () => subscription.remove();
}
