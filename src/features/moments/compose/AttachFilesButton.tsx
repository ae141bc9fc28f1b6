/*
 * Opens the browser's file picker through a hidden input and hands the chosen files to
 * `useAddFiles`, together with the current list and `onChange`. The parent owns the list.
 */
import { useRef } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { assetFileRules } from '#models/assets/fileRules.ts';
import { Button } from '#ui/base/Button.tsx';
import { PaperclipIcon } from '#ui/icons/icons.ts';
import { NOTE_DRAFT_MAX_FILES } from './noteDrafts.ts';
import { useAddFiles } from './useAddFiles.ts';

interface AttachFilesButtonProps {
  files: File[];
  disabled: boolean;
  onChange: (files: File[]) => void;
}

export function AttachFilesButton({ files, disabled, onChange }: AttachFilesButtonProps) {
  const { t } = useTranslation();
  const input = useRef<HTMLInputElement>(null);
  const add = useAddFiles(files, onChange);
  return (
    <>
      <input
        ref={input}
        type="file"
        multiple
        hidden
        accept={assetFileRules.accept.all}
        onChange={({ target }) => {
          // Pass the files on before the reset below, which also empties the input's selection.
          // One choice may hold more files than there is room for, since the limit on the button
          // only stops the picker from opening.
          add(target.files ?? []);
          // Without this reset, the browser fires no `change` event when the user picks the same file again.
          target.value = '';
        }}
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
    </>
  );
}
