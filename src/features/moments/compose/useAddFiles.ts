import { mergeDraftFiles } from './noteDrafts.ts';
import { useTranslation } from '#texts/texts.ts';
import { useToast } from '#ui/toast/useToast.ts';

/** Adds picked or dropped files to those of a note, and says why one of them cannot be taken. */
export function useAddFiles(files: File[], onChange: (files: File[]) => void) {
  const { t } = useTranslation();
  const show = useToast();
  return (added: Iterable<File>) => {
    const merged = mergeDraftFiles(files, added);
    if (merged.skippedKey) show(t(merged.skippedKey), 'error');
    onChange(merged.files);
  };
}
