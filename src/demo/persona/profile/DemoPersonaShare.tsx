/*
 * Collects what the share sheet needs to draw a poster from a persona. The personality, image,
 * starting sentence and tone come from the persona in both cases. For a cold user the focus is the
 * chosen goals, and keywords and shares stay empty, so that no sample measurements appear as that
 * user's own. Only a cold poster carries a stamp, made from the date on which the persona was
 * generated.
 */
import { portraitShares } from '#features/profilePage/page/portraitOf.ts';
import { monthStamp } from '#features/sharing/profilePoster/portrait.ts';
import { ProfileShareSheet } from '#features/sharing/profilePoster/ProfileShareSheet.tsx';
import { type ColdStartPersona, personalityOf } from '../coldStart/persona.ts';
import { PersonaMascot } from '../PersonaMascot.tsx';
import { demoAttentionAxes } from './attentionData.ts';
import { demoComposition } from './composition.ts';

interface DemoPersonaShareProps {
  open: boolean;
  onClose: () => void;
  persona: ColdStartPersona;
  /** Whether the sample user has answered the persona questions, but has no recordings yet. */
  cold: boolean;
  name: string;
}

const mostTopics = 6;
const mostKeywords = 8;

/** Shows the sheet that shares a persona as a poster. */
export function DemoPersonaShare({ open, onClose, persona, cold, name }: DemoPersonaShareProps) {
  const focus = cold ? persona.goalLabels : demoAttentionAxes.map((axis) => axis.name);
  // Takes the first two terms of each axis in axis order, so that one topic cannot fill the
  // poster. With a limit of eight, four axes with two terms each use up all the places.
  const words = demoAttentionAxes.flatMap(({ terms }) => terms.slice(0, 2).map(({ term }) => term));
  return (
    <ProfileShareSheet
      open={open}
      onClose={onClose}
      name={name}
      personality={personalityOf(persona)}
      image={<PersonaMascot type={persona.type} named />}
      startingPoint={persona.startSentence}
      focus={focus.slice(0, mostTopics)}
      keywords={cold ? [] : words.slice(0, mostKeywords)}
      shares={cold ? [] : portraitShares(demoComposition)}
      stamp={cold ? monthStamp(new Date(persona.generatedAt)) : undefined}
      tone={persona.type.adjective.tone}
    />
  );
}
