export { createLoaded } from './loaded';
export type { Page } from './pages';
export { useLoaded } from './useLoaded';
export { usePages } from './usePages';
