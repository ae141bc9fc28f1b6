import '#unbuilt.ts';

/** Tells the service which look the user sees. Gives its end. */
export const installUiExperienceReporter = (): (() => void) => () => undefined;
