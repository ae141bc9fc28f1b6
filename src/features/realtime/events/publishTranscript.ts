/** Shows the live transcript as it now is. */
export function publishLiveTranscript(): void {
  throw new Error('Not there yet');
}
