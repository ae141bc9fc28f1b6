import '#base/unbuilt.ts';

/** Lets the service reach the project folders of this desktop. */
export const startDeviceChannel = (): (() => void) => () => undefined;
