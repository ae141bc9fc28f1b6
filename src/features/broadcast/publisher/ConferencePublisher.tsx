import type { Ref } from 'react';
import type { ConferenceRecordingTarget } from '#records/conferences/target.ts';
import { ConferenceDemoPublisherPanel } from './ConferenceDemoPublisherPanel.tsx';
import { ConferencePublisherPanel } from './ConferencePublisherPanel.tsx';
import type { ConferencePublisherHandle } from './publisherHandle.ts';

interface ConferencePublisherProps {
  ref?: Ref<ConferencePublisherHandle>;
  target: ConferenceRecordingTarget;
  /** Shows the panel of the guide, which sends nothing. */
  demo?: boolean;
  /** The caller begins and ends the broadcast through the handle; else the organizer does so in the panel. */
  controlled?: boolean;
  /** The broadcast is over. */
  ended?: boolean;
  /** For a caller whose recording goes on though nobody can see it any more. */
  onSendAgain?: () => void;
  onDemoStart?: () => void;
}

/** Sends the picture and the sound of a session to its audience. */
export const ConferencePublisher = ({
  ref,
  target,
  demo = false,
  controlled = false,
  ended = false,
  onSendAgain,
  onDemoStart,
}: ConferencePublisherProps) =>
  demo ? (
    <ConferenceDemoPublisherPanel ref={ref} controlled={controlled} onStart={onDemoStart} />
  ) : (
    <ConferencePublisherPanel
      ref={ref}
      target={target}
      controlled={controlled}
      ended={ended}
      onSendAgain={onSendAgain}
    />
  );
