import type { PickedImage } from './mediaPicker';

/** Lets the person at the browser choose a picture of theirs, in place of the phone's gallery and camera. */
export function pickImage(source: 'library' | 'camera'): Promise<PickedImage | null> {
  const input = document.createElement('input');
  input.type = 'file';
  input.accept = 'image/*';
  if (source === 'camera') input.capture = 'environment';
  return new Promise((resolve) => {
    input.addEventListener('cancel', () => resolve(null));
    input.addEventListener('change', () => {
      const [file] = input.files ?? [];
      if (!file) return resolve(null);
      const reader = new FileReader();
      reader.onerror = () => resolve(null);
      reader.onload = () => resolve({ mime: file.type, base64: String(reader.result).split(',')[1] });
      reader.readAsDataURL(file);
    });
    input.click();
  });
}
