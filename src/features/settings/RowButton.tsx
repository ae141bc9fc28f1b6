import { Button, type ButtonProps } from '#ui/base/Button.tsx';

/** A button at the end of a settings row. The margin aligns its text with the row. */
export const RowButton = (attributes: ButtonProps) => (
  <Button variant="ghost" size="sm" className="-mr-3" {...attributes} />
);
