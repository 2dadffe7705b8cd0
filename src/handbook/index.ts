export { TheCodeScreen } from './TheCodeScreen';
