// Registers what the deletion of an account erases, and so runs at the start.
import './host/eraseAccount';

export { MessagesHost } from './host/MessagesHost';
