/*
 * Shows the attached files as a list with a delete button for each. It keeps no state: a deletion
 * hands the parent a new array without the entry at that position, so another entry for the same
 * file stays.
 */
import { stripBidiMarks } from '#base/stripBidiMarks.ts';
import { useTranslation } from '#i18n/texts.ts';
import { assetFileRules } from '#models/assets/fileRules.ts';
import { DeleteIconButton } from '#ui/form/DeleteIconButton.tsx';
import { FileTextIcon, ImageIcon } from '#ui/icons/icons.ts';

interface AttachedFileListProps {
  files: File[];
  disabled: boolean;
  onChange: (files: File[]) => void;
}

export function AttachedFileList({ files, disabled, onChange }: AttachedFileListProps) {
  const { t } = useTranslation();
  // Without files there is no list element at all, so screen readers don't announce an empty list.
  if (files.length === 0) return null;
  return (
    <ul
      aria-label={t('ui2.home.attachments')}
      data-subject={files.length}
      className="flex min-w-0 flex-wrap gap-2"
    >
      {files.map((file, index) => {
        // Files that aren't images all get the text icon, whatever their type.
        const Icon = assetFileRules.isImage(file) ? ImageIcon : FileTextIcon;
        return (
          <li
            key={`${index}:${file.name}`}
            className="flex max-w-full items-center gap-1.5 rounded-md bg-surface pl-2.5 text-[0.8125rem]"
          >
            <Icon size={14} className="shrink-0 text-muted" />
            <span className="truncate">{stripBidiMarks(file.name)}</span>
            <DeleteIconButton
              label={t('common.deleteNamed', { name: stripBidiMarks(file.name) })}
              disabled={disabled}
              onClick={() => onChange(files.toSpliced(index, 1))}
            />
          </li>
        );
      })}
    </ul>
  );
}
