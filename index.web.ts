// The app starts right after the bundle has run, not within. An error needs a stack, for which a browser may parse all
// functions in it once more: at the start that would be the whole bundle, and the toolkit's first style rule is an error.
queueMicrotask(() => require('./index.ts'));
