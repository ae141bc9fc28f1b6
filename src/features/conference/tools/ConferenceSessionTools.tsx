/*
 * Lays out the speakers of a session beside optional controls, which callers pass in as finished
 * elements. A toggle button switches the expanded state, which the stylesheet can read from the
 * container. The region stays in the document in both states, so aria-controls has a target.
 */
import { type ReactNode, useId, useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import type { ConferenceSessionSpeakerRecord } from '#models/conferences/session.ts';
import { ChevronDownIcon, UsersIcon } from '#ui/icons/icons.ts';
import { ConferenceSpeakerList } from './ConferenceSpeakerList.tsx';
import './tools.css';

interface ConferenceSessionToolsProps {
  speakers: readonly ConferenceSessionSpeakerRecord[];
  /** Menu with the broadcasts of the session. */
  history?: ReactNode;
  actions?: ReactNode;
}

/** Shows the speakers of a session and its actions. On small screens, they are hidden until the user expands them. */
export function ConferenceSessionTools({
  speakers,
  history,
  actions,
}: ConferenceSessionToolsProps) {
  const { t } = useTranslation();
  const regionId = useId();
  // When false, data-expanded is removed altogether. React would otherwise write
  // data-expanded="false", which a selector for the bare attribute also matches.
  const [isExpanded, setExpanded] = useState(false);
  // Avoids a toggle that would reveal nothing. The check has to stay below the hooks, which must
  // run in the same order on each render.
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
          <div className="ml-auto flex items-center gap-2">
            {history}
            {actions}
          </div>
        )}
      </div>
    </div>
  );
}
