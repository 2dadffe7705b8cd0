const preset = require('jest-expo/android/jest-preset');

const scripts = Object.keys(preset.transform).find((pattern) => Array.isArray(preset.transform[pattern]));
const [babelJest, options] = preset.transform[scripts];

/** @type {import('jest').Config} */
module.exports = {
  ...preset,
  testEnvironment: './src/testing/environment.js',
  setupFiles: [...preset.setupFiles, './src/testing/setup.ts'],
  transform: {
    ...preset.transform,
    // Screens are tested as they ship: compiled.
    [scripts]: [babelJest, { ...options, caller: { ...options.caller, supportsReactCompiler: true } }],
  },
  transformIgnorePatterns: preset.transformIgnorePatterns.map((pattern) =>
    pattern.replace('(?!(', '(?!(@noble|@scure|'),
  ),
  testMatch: ['<rootDir>/src/**/*.test.ts?(x)', '<rootDir>/standin/**/*.test.ts'],
  // Several tests talk to a real server; a busy machine is no fault of theirs.
  testTimeout: 30000,
  modulePathIgnorePatterns: ['<rootDir>/dist', '<rootDir>/android'],
};
