export * from './installs';
export * from './keyServer';
export * from './phone';
