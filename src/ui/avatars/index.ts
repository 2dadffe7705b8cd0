export { Avatar } from './Avatar';
export * from './builtIn';
export { InitialAvatar } from './InitialAvatar';
export { initialOf } from './initial';
