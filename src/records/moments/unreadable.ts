/** Whether an error code says that a file holds nothing that can be played. */
export const isUnreadableCode = (code?: string): boolean => code === 'MOMENT_RECORDING_UNREADABLE';
