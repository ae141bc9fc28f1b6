/*
 * Shows two small buttons side by side that share one `disabled` flag and hand clicks straight to
 * the parent's callbacks. It keeps no state and ignores what the callbacks return, so the parent
 * has to handle failures itself.
 */
import { Button } from '#ui/base/Button.tsx';
import { CopyIcon, DownloadIcon } from '#ui/icons/icons.ts';

interface PictureButtonsProps {
  copyLabel: string;
  saveLabel: string;
  disabled: boolean;
  onCopy: () => unknown;
  onSave: () => unknown;
}

/** Renders the buttons for copying and saving a picture. */
export const PosterDownloadButtons = ({
  copyLabel,
  saveLabel,
  disabled,
  onCopy,
  onSave,
}: PictureButtonsProps) => (
  <div className="flex flex-wrap gap-2">
    <Button variant="secondary" size="sm" disabled={disabled} onClick={onCopy}>
      <CopyIcon size={14} />
      {copyLabel}
    </Button>
    <Button variant="secondary" size="sm" disabled={disabled} onClick={onSave}>
      <DownloadIcon size={14} />
      {saveLabel}
    </Button>
  </div>
);
