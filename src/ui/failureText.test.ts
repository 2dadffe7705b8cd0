import { messages } from '#/api/http';
import { failureText } from './failureText';

test.each([
  ['en', messages.unreachable, messages.unreachable],
  ['th', messages.unreachable, 'ติดต่อเซิร์ฟเวอร์ไม่ได้ ตรวจอินเทอร์เน็ตของคุณ'],
  ['pt', messages.timedOut, 'Não foi possível contactar o servidor. Verifica a ligação.'],
  [
    'es',
    'Could not reach Caveo. Check your connection and try again.',
    'No hemos podido conectar con el servidor. Revisa tu conexión.',
  ],
  ['th', 'There is no such report.', 'There is no such report.'],
])('in %s, "%s" reads "%s"', (lang, message, text) => {
  expect(failureText(lang, message)).toBe(text);
});
