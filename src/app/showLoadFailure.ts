/** Shows the notice of the boot page, which has its own texts. */
export function showLoadFailure(failure: unknown): void {
  console.error('[start] the application could not be loaded', failure);
  document.getElementById('load-failure')!.hidden = false;
}
