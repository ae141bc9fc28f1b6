import { type ReactNode, useId, useState } from 'react';
import type { ConferenceSessionSpeakerRecord } from '#models/conferences/session.ts';
import { useTranslation } from '#i18n/texts.ts';
import { ChevronDownIcon, UsersIcon } from '#ui/icons/icons.ts';
import { ConferenceSpeakerList } from './ConferenceSpeakerList.tsx';
import './tools.css';

interface ConferenceSessionToolsProps {
  speakers: readonly ConferenceSessionSpeakerRecord[];
  /** The other broadcasts of the session. */
  history?: ReactNode;
  actions?: ReactNode;
}

/** Who speaks in a session and what can be done with it. Where there is little room, only once it is asked for. */
export function ConferenceSessionTools({
  speakers,
  history,
  actions,
}: ConferenceSessionToolsProps) {
  const { t } = useTranslation();
  const regionId = useId();
  const [isExpanded, setExpanded] = useState(false);
  if (speakers.length === 0 && !history && !actions) return null;
  return (
    <div className="vl-conference-session-tools" data-expanded={isExpanded || undefined}>
      <button
        type="button"
        aria-expanded={isExpanded}
        aria-controls={regionId}
        className="vl-conference-session-tools__toggle"
        onClick={() => setExpanded(!isExpanded)}
      >
        <UsersIcon size={15} />
        {t('conference.viewer.tools')}
        <ChevronDownIcon size={15} />
      </button>
      <div id={regionId} className="vl-conference-session-tools__region">
        <ConferenceSpeakerList speakers={speakers} />
        {(history || actions) && (
          <div className="vl-conference-session-tools__actions">
            {history}
            {actions}
          </div>
        )}
      </div>
    </div>
  );
}
