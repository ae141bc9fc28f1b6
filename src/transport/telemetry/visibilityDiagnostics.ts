let hiddenSince: number | undefined;

function noteVisibility(): void {
  if (document.visibilityState === 'hidden') hiddenSince ??= Date.now();
  else hiddenSince = undefined;
}

if (globalThis.document) {
  noteVisibility();
  document.addEventListener('visibilitychange', noteVisibility);
}

/** Returns whether the page is visible and online, for the details of an error report. */
export const visibilityDiagnostics = () => ({
  visibility_state: globalThis.document?.visibilityState ?? 'unknown',
  hidden_for_ms: hiddenSince === undefined ? null : Date.now() - hiddenSince,
  online: globalThis.navigator?.onLine !== false,
});
