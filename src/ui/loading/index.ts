export { createLoaded } from './loaded';
export { useChange } from './useChange';
export { useLoaded } from './useLoaded';
export { usePages } from './usePages';
export { useReturnToApp } from './useReturnToApp';
export { useSending } from './useSending';
