/**
 * A `ref` callback for a field that appears because the user wants to write there. Focuses the field and selects its
 * text, so that the user's input replaces the text.
 */
export function selectText(field: HTMLInputElement | null): void {
  field?.focus();
  field?.select();
}
