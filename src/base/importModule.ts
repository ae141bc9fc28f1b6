/** After this time, another page has usually replaced this one. */
const leavingTimeMs = 10_000;

/** Resolves when another page should have replaced this one. Undefined if the user has never begun to leave. */
let leaving: Promise<void> | undefined;

/**
 * Loads a module. If loading fails while the browser is opening another page, the error is thrown only if this page is
 * still there ten seconds later. Firefox cancels running imports when a navigation begins, and a reload because of the
 * missing module would replace that navigation.
 */
export async function importModule<Module>(importer: () => Promise<Module>): Promise<Module> {
  const importing = new AbortController();
  const noteLeaving = () =>
    (leaving = new Promise((resolve) => setTimeout(resolve, leavingTimeMs)));
  // Listen only during the import. While a page has this listener, Firefox doesn't keep it for its "Back" button.
  globalThis.window?.addEventListener('beforeunload', noteLeaving, { signal: importing.signal });
  try {
    return await importer();
  } catch (failure) {
    await leaving;
    throw failure;
  } finally {
    importing.abort();
  }
}
