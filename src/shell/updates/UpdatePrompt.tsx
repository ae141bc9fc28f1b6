import '#unbuilt.ts';

/** Announces a new release of the native application. */
export default function UpdatePrompt() {
  return null;
}
