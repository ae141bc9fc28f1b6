import '#base/unbuilt.ts';

/** The whole content of the desktop's floating transcript window. */
export default function Ui2FloatingTranscriptRoot() {
  return null;
}
