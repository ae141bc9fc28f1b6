/*
 * Offers three ways to fill one description: typing, a text written by AI and a text file. Typing
 * goes straight to `onChange`. The other two pass through `takeWritten`, with the text they
 * started from and a name for their source, because they finish later and the description may have
 * been edited in the meantime.
 */
import { useState } from 'react';
import { FileButton } from '#features/conference/FileButton.tsx';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { DownloadIcon, FileUpIcon } from '#ui/icons/icons.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { DescriptionMarkdownEditor } from '../description/DescriptionMarkdownEditor.tsx';
import { useWrittenElsewhere } from './useWrittenElsewhere.ts';
import { WriteWithAi } from './WriteWithAi.tsx';

interface ConferenceMarkdownFieldProps {
  conferenceId: number;
  /** Facts about the conference, for the AI that writes the description. */
  context: string;
  value: string;
  onChange: (description: string) => void;
}

/**
 * In bytes: 2 * 1024 * 1024 is 2,097,152. It is compared with the size of the file and not with
 * the length of its text, and a file of exactly this size is still accepted.
 */
const largestFile = 2 * 1024 * 1024;
/**
 * Lists endings beside media types, because not every system knows a media type for Markdown
 * files.
 */
const markdownFiles = '.md,.markdown,text/markdown,text/plain';

/** Edits the description of a conference. The text can also be written by AI or imported from a file. */
export function ConferenceMarkdownField({
  conferenceId,
  context,
  value,
  onChange,
}: ConferenceMarkdownFieldProps) {
  const { t } = useTranslation();
  const report = useErrorToast();
  const [isTooLarge, setTooLarge] = useState(false);
  const takeWritten = useWrittenElsewhere(value, onChange);

  async function take(file: File): Promise<void> {
    // Set for each chosen file, in both directions. A small file chosen after one that was too
    // large takes the error away, and the hint returns in its place.
    setTooLarge(file.size > largestFile);
    if (file.size > largestFile) return;
    try {
      // `value` is the description as it was when this file was chosen, since the closure keeps it
      // while the file is being read. Edits made during the reading therefore don't change what is
      // passed as the starting text.
      takeWritten(value, await file.text(), file.name);
    } catch (failure) {
      report(failure, { message: t('conference.manage.markdownReadFailed') });
    }
  }
  const importLabel = t('conference.manage.importMarkdown');
  return (
    <div className="grid gap-4">
      <WriteWithAi
        conferenceId={conferenceId}
        context={context}
        description={value}
        onWritten={(taken, written) =>
          takeWritten(taken, written, t('conference.editor.aiGenerated'))
        }
      />
      <DescriptionMarkdownEditor value={value} onChange={onChange} />
      <div className="flex flex-wrap items-center gap-2">
        <FileButton accept={markdownFiles} label={importLabel} onChoose={(file) => void take(file)}>
          <FileUpIcon size={14} />
          {importLabel}
        </FileButton>
        <Button asChild variant="ghost" size="sm">
          <a href="/templates/vorlane-conference.md" download>
            <DownloadIcon size={14} />
            {t('conference.manage.downloadMarkdownTemplate')}
          </a>
        </Button>
        {isTooLarge ? (
          <p role="alert" className="vl-field-error">
            {t('conference.manage.markdownTooLarge')}
          </p>
        ) : (
          <p className="text-xs text-muted">{t('conference.editor.directEditHint')}</p>
        )}
      </div>
    </div>
  );
}
