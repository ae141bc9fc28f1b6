/*
 * Renders a strip for the conference session that is being recorded: its names, a status text, a
 * button to turn the microphone on, a QR code and at most one further action. The session comes
 * from the `target` prop, while everything that changes during the recording comes from the
 * recorder store. The attach status picks the last action: `failed` gives a retry, `attached`
 * gives the link to the audience page, and `idle` or `attaching` give neither. The status text and
 * the microphone button subscribe to the store on their own, so a change of the pause or
 * microphone state doesn't render the whole strip.
 */
import { isPaused } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { turnMicrophone } from '#features/recorderState/turnMicrophone.ts';
import { conferenceAudienceLink } from '#features/sharing/conferenceAudienceLink.ts';
import { ConferenceAudienceQr } from '#features/sharing/ConferenceAudienceQr.tsx';
import { useTranslation } from '#i18n/texts.ts';
import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';
import { Button } from '#ui/base/Button.tsx';
import { ExternalLinkIcon, MicIcon, RadioIcon } from '#ui/icons/icons.ts';

function Status() {
  const { t } = useTranslation();
  const status = useRecorderStore((recorder) => recorder.conferenceAttachStatus);
  const error = useRecorderStore((recorder) => recorder.conferenceAttachError);
  const paused = useRecorderStore(isPaused);
  // A lookup by attach status. An empty error counts as no error and falls back to the general
  // text, and `idle` reads the same as `attaching`, because both come before the connection
  // exists.
  const text = {
    attached: t('record.publicLive'),
    failed: error || t('conference.record.attachFailed'),
    idle: t('conference.record.connectingPublic'),
    attaching: t('conference.record.connectingPublic'),
  }[status];
  // A pause takes precedence over each attach status, even `failed`. The retry button of the
  // banner doesn't look at the pause and stays visible.
  if (paused) return <output>{t('conference.recordingControl.paused')}</output>;
  return (
    <output data-status={status} className="data-[status=failed]:text-danger">
      {text}
    </output>
  );
}

/** Turns the microphone on again. The user may have turned it off on another page. */
function UnmuteButton() {
  const { t } = useTranslation();
  const isOff = useRecorderStore((recorder) => recorder.isMicrophoneOff);
  return (
    isOff && (
      <Button variant="outline" size="sm" onClick={() => turnMicrophone(true)}>
        <MicIcon size={14} />
        {t('conference.record.unmute')}
      </Button>
    )
  );
}

/** Shows whether the audience of a session can follow the recording, with a link to the page of the audience. */
export function ConferencePublishingBanner({ target }: { target: ConferenceRecordingTarget }) {
  const { t } = useTranslation();
  const status = useRecorderStore((recorder) => recorder.conferenceAttachStatus);
  // Read without a subscription, because an action isn't displayed and needs no render of its own.
  const { retryConferenceAttachment } = useRecorderStore.getState();
  const { conference_slug, conference_name, session_id, session_title } = target;
  return (
    <section className="flex flex-wrap items-center gap-3 rounded-lg border border-line bg-panel px-4 py-3">
      <RadioIcon size={18} className="shrink-0 text-accent" />
      <div className="min-w-56 flex-1">
        <p className="truncate text-sm font-semibold">{session_title}</p>
        <p className="text-xs text-muted">
          {conference_name} · <Status />
        </p>
      </div>
      <UnmuteButton />
      <ConferenceAudienceQr
        conferenceSlug={conference_slug}
        sessionId={session_id}
        sessionTitle={session_title}
      />
      {status === 'failed' && (
        <Button variant="ghost" size="sm" onClick={retryConferenceAttachment}>
          {t('common.retry')}
        </Button>
      )}
      {status === 'attached' && (
        <Button asChild variant="ghost" size="sm">
          <a
            href={conferenceAudienceLink(conference_slug, session_id)}
            target="_blank"
            rel="noreferrer"
          >
            {t('conference.record.viewPublic')}
            <ExternalLinkIcon size={14} />
          </a>
        </Button>
      )}
    </section>
  );
}
