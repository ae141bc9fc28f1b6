import { useState } from 'react';
import { useTranslation } from '#texts/texts.ts';

/** Tells screen readers that the broadcast they wait for begins, and that it is over. What they find needs no word. */
export function SessionAnnouncer({ streaming }: { streaming: boolean }) {
  const { t } = useTranslation();
  const [known, setKnown] = useState({ streaming, hasChanged: false });
  if (known.streaming !== streaming) setKnown({ streaming, hasChanged: true });
  return (
    <output className="sr-only">
      {known.hasChanged && t(`conference.phase.${streaming ? 'begun' : 'ended'}`)}
    </output>
  );
}
