export { createLoaded } from './loaded';
export { useLoaded } from './useLoaded';
export { usePages } from './usePages';
