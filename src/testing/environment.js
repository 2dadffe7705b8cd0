const Base = require('@react-native/jest-preset/jest/react-native-env.js');
const { WebSocket } = require('ws');

const names = [
  'fetch',
  'Headers',
  'Request',
  'Response',
  'FormData',
  'Blob',
  'AbortController',
  'AbortSignal',
  'TextEncoder',
  'TextDecoder',
  'crypto',
  'structuredClone',
];

/** What phones send photos and files with. It goes the way of `fetch`, so that tests can break the line of both. */
const uploadThrough = (phone) =>
  class {
    upload = {};
    headers = {};

    open(method, url) {
      Object.assign(this, { method, url });
    }

    setRequestHeader(name, value) {
      this.headers[name] = value;
    }

    send(body) {
      phone
        .fetch(this.url, { method: this.method, headers: this.headers, body })
        .then(async (answer) => {
          this.responseText = await answer.text();
          this.status = answer.status;
        })
        .then(
          () => this.onload?.(),
          () => this.onerror?.(),
        );
    }

    abort() {}
  };

/** The phone has a network and secure random bytes; the bare test environment has neither. */
module.exports = class PhoneEnvironment extends Base {
  constructor(config, context) {
    super(config, context);
    this.install();
  }

  install() {
    for (const name of names) {
      Object.defineProperty(this.global, name, {
        value: globalThis[name],
        configurable: true,
        enumerable: true,
        writable: true,
      });
    }
    this.global.WebSocket = WebSocket;
    this.global.XMLHttpRequest = uploadThrough(this.global);
  }

  /** The phone's libraries put their own forms in place while they load, and those ask for a phone. */
  handleTestEvent(event) {
    if (event.name === 'setup') this.install();
  }
};
