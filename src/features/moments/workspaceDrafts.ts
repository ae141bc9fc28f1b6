import '#base/unbuilt.ts';

/** Asks the open composers to keep their unsent texts. */
export const requestWorkspaceDrafts = (): void =>
  void window.dispatchEvent(new Event('vorlane:workspace-save-draft'));
