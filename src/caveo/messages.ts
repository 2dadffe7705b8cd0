export { messageOf } from '#/api/http';
