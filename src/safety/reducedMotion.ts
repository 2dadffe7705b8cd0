export { useReducedMotion } from '#/ui/reducedMotion';
