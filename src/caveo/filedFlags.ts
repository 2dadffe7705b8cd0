let filed = 0;

/** How many flags have been filed since the app started: a search that was answered before one of them is out of date. */
export const filedFlags = (): number => filed;

export function noteFiledFlag(): void {
  filed += 1;
}
