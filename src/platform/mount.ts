/** The phone's own side asks for the registered root by its name. */
export function mount(_name: string): void {}
