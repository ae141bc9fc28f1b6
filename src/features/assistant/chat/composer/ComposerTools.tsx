/*
 * Offers the ways to add something to the next message: files, a recording, a moment or a skill.
 * Files travel from one hidden input through `takeProfileChatAttachments` to
 * `composer.addAttachments`; the other buttons start an action in the composer or in the recording
 * hook. All of them are disabled while the composer is busy.
 */
import { useRef } from 'react';
import { useRecordingProjectLabel } from '#features/projects/useRecordingProjectLabel.ts';
import { useTranslation } from '#i18n/texts.ts';
import { assetFileRules } from '#models/assets/fileRules.ts';
import { Button } from '#ui/base/Button.tsx';
import { AtSignIcon, DiscIcon, SparklesIcon } from '#ui/icons/icons.ts';
import { useRecordInThread } from '../meeting/useRecordInThread.ts';
import { useActiveThread } from '../threads/useActiveThread.ts';
import { AttachmentPicker } from './AttachmentPicker.tsx';
import { useShownDraft } from './shownDraft.ts';
import type { Composer } from './useComposer.ts';

/** Starts a recording and attaches it to the thread. */
function RecordButton({ disabled }: { disabled: boolean }) {
  const { t } = useTranslation();
  const { key, projectId } = useActiveThread();
  const { capturing, project, record } = useRecordInThread(key, projectId);
  const projectLabelOf = useRecordingProjectLabel();
  // The label stays short for screen readers, while the tooltip may add a second line with the
  // project. During a recording, the tooltip shows the busy text instead.
  const label = t('ui2.shell.meeting.recordHere');
  // The tooltip names the project, because its members can read the recording.
  const hint = project ? `${label}\n${projectLabelOf(project)}` : label;
  return (
    <Button
      variant="ghost"
      size="icon-sm"
      disabled={disabled || capturing}
      aria-label={label}
      tooltip={capturing ? t('ui2.shell.meeting.recordHereBusy') : hint}
      onClick={() => void record()}
    >
      <DiscIcon size={17} />
    </Button>
  );
}

/** Returns the chosen files and clears the input, so that the same files can be chosen again. */
function takeProfileChatAttachments(input: HTMLInputElement): File[] {
  // The files are copied into an array first, because clearing the value also empties the input's
  // selection. A missing list gives an empty array.
  const files = [...(input.files ?? [])];
  input.value = '';
  return files;
}

/**
 * Shows the buttons that add something to a message. Buttons that appear late come last, so that the first ones don't
 * move.
 */
export function ComposerTools({ composer }: { composer: Composer }) {
  const { t } = useTranslation();
  // `canMention` has three states. While it is `undefined`, neither the moment button nor the
  // skill button appears. `false` allows the skill button alone, and `true` allows both, so the
  // skill button doesn't show up first and then get pushed aside.
  const { busy, mentions, skills } = composer;
  const draft = useShownDraft();
  const files = useRef<HTMLInputElement>(null);

  function chooseFiles(imagesOnly: boolean) {
    // Both choices share one input, so the filter from the last choice has to be replaced before
    // the click opens the file dialog.
    files.current!.accept = assetFileRules.accept[imagesOnly ? 'image' : 'all'];
    files.current!.click();
  }

  return (
    <>
      <input
        ref={files}
        type="file"
        multiple
        hidden
        onChange={({ currentTarget }) =>
          composer.addAttachments(takeProfileChatAttachments(currentTarget))
        }
      />
      <AttachmentPicker disabled={busy} onPick={chooseFiles} />
      {composer.place.kind === 'thread' && <RecordButton disabled={busy} />}
      {composer.canMention && (
        <Button
          variant="ghost"
          size="icon-sm"
          disabled={busy}
          aria-label={t('chat.attachMoment')}
          tooltip={t('ui2.threadView.composer.attachMeeting')}
          className={draft.moments.length > 0 ? 'text-accent' : undefined}
          onClick={mentions.begin}
        >
          <AtSignIcon size={17} />
        </Button>
      )}
      {composer.hasSkills && composer.canMention !== undefined && (
        <Button
          variant="ghost"
          size="icon-sm"
          disabled={busy}
          aria-label={t('assistant.skillPicker.open')}
          aria-expanded={skills.open}
          className={draft.skill || skills.open ? 'text-accent' : undefined}
          onPointerDown={(event) => event.preventDefault()}
          onClick={() => {
            // Only one list can be shown, so the mentions close first. The prevented pointer event
            // above matters for `toggle`: if the field lost the focus, `DraftInput` would close
            // the open skills, and this click would open them again.
            mentions.close();
            skills.toggle();
          }}
        >
          <SparklesIcon size={17} />
        </Button>
      )}
    </>
  );
}
