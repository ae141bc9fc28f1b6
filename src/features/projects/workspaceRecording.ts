import '#base/unbuilt.ts';

/** Shows the running recording in the workspace, and files it in its project. */
export const mirrorWorkspaceRecording =
  (_userId: number): (() => void) =>
  () =>
    undefined;
