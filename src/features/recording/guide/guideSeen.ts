/** Whether this user went through the guide on this kind of device. */
export function isRecordingGuideSeen(_key: string | number): boolean {
  throw new Error('Not there yet');
}
