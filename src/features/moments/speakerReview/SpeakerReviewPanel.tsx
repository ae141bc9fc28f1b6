import { type MouseEvent, useId, useRef } from 'react';
import { SpeakerSubjectPicker } from '#features/speakers/SpeakerSubjectPicker.tsx';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { cn } from '#ui/base/cn.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { speakerLabel } from '#ui/environment/speakerLabel.ts';
import { useIsRead } from '#ui/environment/useIsRead.ts';
import { CheckIcon, XIcon } from '#ui/icons/icons.ts';
import { Announcement } from '#ui/status/Announcement.tsx';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import { SpeakerNameChoice } from './SpeakerNameChoice.tsx';
import { SpeakerVoice } from './SpeakerVoice.tsx';
import type { SpeakerReviewState } from './useSpeakerReview.ts';
import { VoiceKeeping } from './VoiceKeeping.tsx';
import { VoiceprintPicker } from './VoiceprintPicker.tsx';

interface SpeakerReviewPanelProps {
  review: SpeakerReviewState;
  onClose: () => void;
  /** The title of the moment. Set if the panel is shown on another page. */
  recording?: string;
  /** Whether the panel has its own frame, because it isn't inside a sheet. */
  framed?: boolean;
}

/** Announces the next speaker to users of a screen reader after a confirmation. */
function NextSpeaker({ current }: Pick<SpeakerReviewState, 'current'>) {
  const { t } = useTranslation();
  const name = current && (speakerLabel(current.display_name) || speakerLabel(current.speaker_id));
  return <Announcement text={current ? name || t('speakerReview.unknown') : ''} />;
}

function CurrentSpeaker({ review }: { review: SpeakerReviewState }) {
  const { t } = useTranslation();
  const { current, draft, selectable, saving } = review;
  // Ignore clicks until the user has had time to read the name. The second click of a double click would confirm the
  // next speaker.
  const isRead = useIsRead(current?.speaker_id);
  const confirm = () => void (isRead && review.confirmCurrent());
  const nameField = useRef<HTMLInputElement>(null);
  /**
   * Lets the user type the next name at once. If the clicked button kept the focus, a space in that name would press it.
   * Does nothing on touch devices, because the on-screen keyboard would cover the next speaker.
   */
  function focusName({ detail: clicks }: MouseEvent): void {
    if (clicks > 0 && !window.matchMedia('(pointer: coarse)').matches) nameField.current?.focus();
  }
  return (
    <>
      <SpeakerNameChoice fieldRef={nameField} review={review} onConfirm={confirm} />
      <VoiceprintPicker review={review} />
      {!review.identityLocked && (
        <div className="grid gap-1.5">
          <span className="vl-label">{t('speakerReview.identity')}</span>
          <SpeakerSubjectPicker
            subject={draft!.subject}
            disabled={saving || review.voiceprintInputLocked}
            onChange={review.chooseSubject}
          />
        </div>
      )}
      <SpeakerVoice review={review} />
      <VoiceKeeping review={review} />
      <div data-subject={current?.speaker_id} className="flex flex-wrap justify-end gap-2">
        <Button
          variant="ghost"
          disabled={saving}
          onClick={(event) => {
            focusName(event);
            review.dismissError();
            review.skipCurrent();
          }}
        >
          {t('speakerReview.skip')}
        </Button>
        <Button
          loading={saving}
          aria-disabled={!isRead || undefined}
          onClick={(event) => {
            focusName(event);
            confirm();
          }}
        >
          <CheckIcon size={16} />
          {t(selectable.length > 1 ? 'speakerReview.confirmNext' : 'speakerReview.confirmDone')}
        </Button>
      </div>
    </>
  );
}

/** Asks the user who spoke in a moment, one speaker after the other. */
export function SpeakerReviewPanel({
  review,
  onClose,
  recording,
  framed = false,
}: SpeakerReviewPanelProps) {
  const { t } = useTranslation();
  const titleId = useId();
  const { current, error } = review;
  return (
    <section
      aria-labelledby={titleId}
      className={cn(
        'grid grid-cols-1 gap-4 p-5',
        framed && 'vl-card max-h-[calc(100dvh-3rem)] overflow-y-auto overscroll-contain shadow-lg',
      )}
    >
      <header className="flex items-center justify-between gap-3">
        <div className="min-w-0">
          <h2 id={titleId} className="text-base font-bold">
            {t('speakerReview.title')}
          </h2>
          {recording && <p className="truncate text-sm text-muted">{recording}</p>}
        </div>
        <IconButton
          className="vl-reach"
          aria-label={t('common.cancel')}
          onClick={() => {
            review.dismissError();
            onClose();
          }}
        >
          <XIcon size={18} />
        </IconButton>
      </header>
      <NextSpeaker current={current} />
      {error && <ErrorNotice message={error} />}
      {current ? (
        <CurrentSpeaker review={review} />
      ) : (
        // Shown while the sheet closes after the last speaker.
        <EmptyState
          compact
          icon={CheckIcon}
          title={t(review.pending > 0 ? 'speakerReview.noneLeft' : 'speakerReview.allConfirmed')}
        />
      )}
    </section>
  );
}
