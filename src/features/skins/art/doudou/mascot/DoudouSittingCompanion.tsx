/*
 * Composes a decorative scene from the mascot, a translated speech bubble, a ball of yarn and a
 * trail of paws. The whole scene is hidden from screen readers, so the bubble must not carry
 * information that a user needs.
 */
import { useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { Drawing } from '../../shared/Drawing.tsx';
import { Paw } from '../Paw.tsx';
import { DoudouMascot } from './DoudouMascot.tsx';
import './sitting.css';

/**
 * Each name is the last part of a translation key, so a new one needs a text under
 * ui2.companionBubbles.doudou.
 */
const bubbles = ['tap', 'write', 'today'] as const;

/**
 * The position also serves as the React key, so it must be unique. A paw of 24 units shrinks to
 * 14.4, so the last one spans 74 to 88.4 in a box 92 wide.
 */
const steps = [
  { at: '2 20', opacity: 0.45 },
  { at: '38 6', opacity: 0.65 },
  { at: '74 20', opacity: 0.85 },
];

/** Draws the cat beside the record button, with a speech bubble, a ball of yarn and paw prints. */
export function DoudouSittingCompanion() {
  const { t } = useTranslation();
  // The initialiser runs only when the state is created, so the bubble doesn't change on later
  // renders. Math.random() stays below 1, which limits the index to 0 to 2.
  const [bubble] = useState(() => bubbles[Math.floor(Math.random() * bubbles.length)]!);
  return (
    <span className="vl-doudou-sitting" aria-hidden>
      <DoudouMascot size="lg" decorative eager fluid />
      <span className="vl-doudou-bubble">{t(`ui2.companionBubbles.doudou.${bubble}`)}</span>
      <Drawing className="vl-doudou-yarn" box="32 28">
        <path className="vl-doudou-yarn__thread" d="M12 23.5C7 27.5 4.5 21 1.5 25.5" />
        <circle cx="19" cy="13.5" r="11.5" fill="currentColor" />
        <path
          className="vl-doudou-yarn__strands"
          d="M9.5 8.5c6 .5 12.5 6.5 14 15M13.5 3.8c6.5 1 13 7 15.5 14M8 14.5c4.5.5 8.5 4.5 9.5 9.5M27.5 6.5c-4.5-.5-8.5 1-11 4"
        />
      </Drawing>
      <Drawing className="vl-doudou-trail" box="92 36">
        {steps.map(({ at, opacity }) => (
          <Paw
            key={at}
            transform={`translate(${at}) scale(.6) rotate(90 12 12)`}
            fillOpacity={opacity}
          />
        ))}
      </Drawing>
    </span>
  );
}
