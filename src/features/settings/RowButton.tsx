import { Button, type ButtonProps } from '#ui/base/Button.tsx';

/** What can be done in a row of the settings. Its words end where the row does. */
export const RowButton = (attributes: ButtonProps) => (
  <Button variant="ghost" size="sm" className="-mr-3" {...attributes} />
);
