import { phoneSide } from './phone.web';

const TOAST_MS = 2000;

export function toast(text: string): void {
  phoneSide.record('Toast', 'show', [text]);
  const note = document.createElement('div');
  note.role = 'status';
  note.textContent = text;
  note.style.cssText =
    'position:fixed;left:50%;bottom:120px;transform:translateX(-50%);max-width:80vw;padding:10px 18px;' +
    'border-radius:20px;background:#332d3f;color:#efeae2;font:14px system-ui;text-align:center;z-index:5000;pointer-events:none';
  document.body.append(note);
  setTimeout(() => note.remove(), TOAST_MS);
}

export function vibrate(pattern: number | number[]): void {
  phoneSide.record('Vibration', 'vibrate', [pattern]);
}

export function vibrateRepeatedly(pattern: number[]): void {
  phoneSide.record('Vibration', 'vibrate', [pattern, true]);
}

export function stopVibration(): void {
  phoneSide.record('Vibration', 'cancel', []);
}
