const Base = require('@react-native/jest-preset/jest/react-native-env.js');
const { WebSocket } = require('ws');

/** The phone has a network and secure random bytes; the bare test environment has neither. */
module.exports = class PhoneEnvironment extends Base {
  constructor(config, context) {
    super(config, context);
    for (const name of ['fetch', 'Headers', 'Request', 'Response', 'FormData', 'Blob', 'AbortController', 'AbortSignal', 'TextEncoder', 'TextDecoder', 'crypto', 'structuredClone']) {
      this.global[name] = globalThis[name];
    }
    this.global.WebSocket = WebSocket;
  }
};
