export { MessagesHost } from './host/MessagesHost';
