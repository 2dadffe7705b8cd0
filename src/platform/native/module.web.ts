import { phoneSide } from '../phone.web';
import { standIns } from './standIns.web';

/** Plays a native module: calls are recorded, and answered by a test or by the module's stand-in. */
export function nativeModule<Module extends object>(name: string): Partial<Module> {
  return new Proxy<Partial<Module>>(
    {},
    {
      get: (_, member) => {
        if (typeof member !== 'string' || !hasNativeModule(name)) return undefined;
        const own = standIns[name]?.[member];
        if (own !== undefined && typeof own !== 'function') return own;
        return (...args: unknown[]) => {
          phoneSide.record(name, member, args);
          return phoneSide.answerTo(name, member, () => own?.(...args));
        };
      },
    },
  );
}

export const hasNativeModule = (name: string): boolean => standIns[name] !== null;

export function onNativeEvent<Payload>(_name: string, event: string, listener: (payload: Payload) => void) {
  return phoneSide.on('native', (sent) => {
    if (sent.event === event) listener(sent.payload as Payload);
  });
}
