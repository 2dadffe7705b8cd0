// Registers with the deletion of an account, so it has to run at the start.
import './host/eraseAccount';

export { MessagesHost } from './host/MessagesHost';
