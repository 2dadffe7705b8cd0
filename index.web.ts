// The app starts right after the bundle has run, not within. While developer tools or a test look on, the browser parses
// every function in an error's stack once more: within, that is the whole bundle, and the toolkit's first style rule is
// an error.
queueMicrotask(() => require('./index.ts'));
