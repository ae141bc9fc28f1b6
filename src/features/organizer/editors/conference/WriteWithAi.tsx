/*
 * Sends the organizer's instructions, the current description and facts about the conference to an
 * AI endpoint and hands the resulting Markdown to the parent. The state `running` holds the
 * controller of the request in progress, and the disabled text area, the loading button and the
 * Cancel button all follow from it. `write` starts a request, and `cancel` or unmounting aborts
 * it. An aborted request delivers no text and reports no error.
 */
import { useEffect, useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { conferenceEditingApi } from '#models/conferences/api.ts';
import { Button } from '#ui/base/Button.tsx';
import { TextArea } from '#ui/form/TextArea.tsx';
import { SparklesIcon } from '#ui/icons/icons.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';

interface WriteWithAiProps {
  conferenceId: number;
  /** Facts about the conference, for the AI that writes the description. */
  context: string;
  description: string;
  /** Receives the description that the AI started from, and the new one. */
  onWritten: (taken: string, written: string) => void;
}

const longestInstructions = 8000;

/** Lets AI rewrite the description according to the organizer's instructions. */
export function WriteWithAi({ conferenceId, context, description, onWritten }: WriteWithAiProps) {
  const { t, language } = useTranslation();
  const report = useErrorToast();
  const [instructions, setInstructions] = useState('');
  const [running, setRunning] = useState<AbortController>();
  // The cleanup runs when `running` changes and on unmounting, so a request can't outlive the
  // component.
  useEffect(() => () => running?.abort(), [running]);

  async function write(): Promise<void> {
    const writing = new AbortController();
    const { signal } = writing;
    setRunning(writing);
    try {
      // Only the part of the language before the hyphen is sent, so "en-US" becomes "en".
      const written = await conferenceEditingApi.generateConferenceMarkdown(
        conferenceId,
        {
          instructions: instructions.trim(),
          current_markdown: description,
          conference_context: context,
          language: language.split('-')[0] || 'zh',
        },
        { signal },
      );
      // The answer may arrive although the user has just cancelled. It must not replace the
      // description then.
      if (signal.aborted) return;
      // This is the description from the render in which the button was clicked, not what the user
      // may have typed since.
      onWritten(description, written);
      setInstructions('');
    } catch (failure) {
      if (!signal.aborted) report(failure, { message: t('conference.editor.aiGenerateFailed') });
    } finally {
      // After Cancel, a second request may already be running when the first one ends. Comparing
      // the controllers keeps the first from clearing the state of the second.
      setRunning((current) => (current === writing ? undefined : current));
    }
  }
  function cancel(): void {
    running?.abort();
    setRunning(undefined);
  }
  return (
    <div className="grid gap-2">
      <TextArea
        rows={2}
        maxLength={longestInstructions}
        label={t('conference.editor.aiInstructionsLabel')}
        placeholder={t('conference.editor.aiInstructionsPlaceholder')}
        disabled={running !== undefined}
        value={instructions}
        onChange={({ target }) => setInstructions(target.value)}
      />
      <div className="flex flex-wrap gap-2">
        <Button
          variant="secondary"
          size="sm"
          loading={running !== undefined}
          disabled={!instructions.trim()}
          onClick={() => void write()}
        >
          <SparklesIcon size={14} />
          {t(running ? 'conference.editor.aiGenerating' : 'conference.editor.aiGenerate')}
        </Button>
        {running && (
          <Button variant="ghost" size="sm" onClick={cancel}>
            {t('common.cancel')}
          </Button>
        )}
      </div>
    </div>
  );
}
