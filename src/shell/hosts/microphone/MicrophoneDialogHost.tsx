import '#unbuilt.ts';

/** Shows the questions about the microphone, whichever page asks them. */
export default function MicrophoneDialogHost() {
  return null;
}
