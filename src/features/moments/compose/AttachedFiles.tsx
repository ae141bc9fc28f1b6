/*
 * Combines the file picker and the attached files in one row. The parent owns the list: picked
 * files are merged into it by `mergeDraftFiles`, and the result goes back through `onChange`. The
 * component itself holds only a reference to the hidden input, which the visible button clicks.
 */
import { useRef } from 'react';
import { mergeDraftFiles, NOTE_DRAFT_MAX_FILES } from '#features/recording/page/noteDrafts.ts';
import { assetFileRules } from '#features/upload/fileRules.ts';
import { useTranslation } from '#texts/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { DeleteIconButton } from '#ui/form/DeleteIconButton.tsx';
import { FileTextIcon, ImageIcon, PaperclipIcon } from '#ui/icons/icons.ts';
import { useToast } from '#ui/toast/useToast.ts';

interface AttachedFilesProps {
  files: File[];
  disabled: boolean;
  onChange: (files: File[]) => void;
}

/** The files of a note, and the way to more of them. */
export function AttachedFiles({ files, disabled, onChange }: AttachedFilesProps) {
  const { t } = useTranslation();
  const show = useToast();
  const input = useRef<HTMLInputElement>(null);

  // Runs from the input's own change event, so the input is mounted and its ref is set.
  function add(picked: FileList | null): void {
    const merged = mergeDraftFiles(files, picked ?? []);
    // `skippedKey` is the key of a translated message. The toast doesn't end the function: the
    // merged list is still passed on.
    if (merged.skippedKey) show(t(merged.skippedKey), 'error');
    onChange(merged.files);
    // Clear the input last, because this empties its selection too. Without it, picking the same
    // file again would fire no change event.
    input.current!.value = '';
  }

  return (
    <div className="flex min-w-0 flex-wrap items-center gap-2">
      <input
        ref={input}
        type="file"
        multiple
        hidden
        accept={assetFileRules.accept.all}
        onChange={({ target }) => add(target.files)}
      />
      <Button
        variant="ghost"
        size="sm"
        disabled={disabled || files.length >= NOTE_DRAFT_MAX_FILES}
        onClick={() => input.current!.click()}
      >
        <PaperclipIcon size={15} />
        {t('record.addAttachments')}
      </Button>
      {files.map((file, place) => {
        // The icon only tells images from everything else.
        const Icon = assetFileRules.isImage(file) ? ImageIcon : FileTextIcon;
        return (
          // oxlint-disable-next-line react/no-array-index-key -- the same file may be there twice
          <span
            key={`${place}:${file.name}`}
            className="flex max-w-full items-center gap-1.5 rounded-md bg-surface pl-2.5 text-[0.8125rem]"
          >
            <Icon size={14} className="shrink-0 text-muted" />
            <span className="truncate">{file.name}</span>
            <DeleteIconButton
              label={`${t('common.delete')} ${file.name}`}
              disabled={disabled}
              onClick={() => onChange(files.filter((each) => each !== file))}
            />
          </span>
        );
      })}
    </div>
  );
}
