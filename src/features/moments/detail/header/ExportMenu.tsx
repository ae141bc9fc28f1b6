/*
 * Offers the export actions of a moment in a dropdown behind a toggle button. The caller decides
 * what is on offer by passing handlers: an entry without one is left out, and without any handler
 * the whole menu disappears. Choosing an entry calls its handler directly, so progress and errors
 * are up to the caller.
 */
import { useState } from 'react';
import { useTranslation } from '#texts/texts.ts';
import { DropdownMenu } from '#ui/common/DropdownMenu.tsx';
import {
  CopyIcon,
  DownloadIcon,
  FileHeadphoneIcon,
  FileTextIcon,
  FileTypeIcon,
  ImageIcon,
} from '#ui/icons/icons.ts';
import { DetailToggle } from './DetailToggle.tsx';

interface ExportMenuProps {
  onCopy?: () => void;
  onWord?: () => void;
  onMarkdown?: () => void;
  onLongImage?: () => void;
  onPdf?: () => void;
  onAudio?: () => void;
}

/** The ways to take a moment along. Those that are not given are not offered. */
export function ExportMenu(handlers: ExportMenuProps) {
  const { t } = useTranslation();
  // The open state is kept here because the toggle needs it too, for its pressed look.
  const [open, setOpen] = useState(false);
  // The order here is the order in the menu. Labels must differ from each other, because they also
  // serve as React keys.
  const entries = [
    { label: t('detail.copyFull'), Icon: CopyIcon, run: handlers.onCopy },
    { label: t('detail.exportWord'), Icon: FileTextIcon, run: handlers.onWord },
    { label: t('detail.exportMarkdown'), Icon: DownloadIcon, run: handlers.onMarkdown },
    { label: t('detail.exportLongImage'), Icon: ImageIcon, run: handlers.onLongImage },
    { label: t('detail.exportPdf'), Icon: FileTypeIcon, run: handlers.onPdf },
    { label: t('detail.exportAudio'), Icon: FileHeadphoneIcon, run: handlers.onAudio },
  ];
  const label = t('detail.exportOptions');
  if (entries.every(({ run }) => !run)) return null;
  return (
    <DropdownMenu.Root open={open} onOpenChange={setOpen} modal={false}>
      <DropdownMenu.Trigger asChild>
        <DetailToggle label={label} pressed={open}>
          <DownloadIcon size={18} />
        </DetailToggle>
      </DropdownMenu.Trigger>
      <DropdownMenu.Content align="end" aria-label={label}>
        {entries.map(
          ({ label: text, Icon, run }) =>
            run && (
              <DropdownMenu.Item key={text} onSelect={run}>
                <Icon size={16} />
                {text}
              </DropdownMenu.Item>
            ),
        )}
      </DropdownMenu.Content>
    </DropdownMenu.Root>
  );
}
