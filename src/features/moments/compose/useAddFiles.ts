import { useTranslation } from '#i18n/texts.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { mergeDraftFiles, NOTE_DRAFT_MAX_FILES } from './noteDrafts.ts';

/** Returns a function that adds picked or dropped files to a note. It shows a message if a file is not accepted. */
export function useAddFiles(files: File[], onChange: (files: File[]) => void) {
  const { t } = useTranslation();
  const show = useToast();
  return (added: Iterable<File>) => {
    const picked = [...added];
    const merged = mergeDraftFiles(files, picked);
    if (merged.skippedKey) show(t(merged.skippedKey), 'error');
    else if (merged.files.length < files.length + picked.length)
      show(t('errors.tooManyFiles', { n: NOTE_DRAFT_MAX_FILES }), 'error');
    onChange(merged.files);
  };
}
