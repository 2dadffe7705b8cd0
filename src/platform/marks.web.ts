export function mark(name: string): void {
  performance.mark(name);
}
