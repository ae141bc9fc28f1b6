/*
 * Maps a finished cold start persona to the props of the shared result view and adds the buttons
 * for sharing and entering. It keeps no state: both buttons only call back to the parent.
 */
import { PersonaResultView } from '#features/profilePage/coldStart/PersonaResultView.tsx';
import { Button } from '#ui/base/Button.tsx';
import { PersonaMascot } from '../PersonaMascot.tsx';
import { type ColdStartPersona, personalityOf } from './persona.ts';
import { disclaimer } from './TendencyDemo.tsx';

interface ColdStartResultProps {
  persona: ColdStartPersona;
  onShare: () => void;
  onEnter: () => void;
}

/**
 * `personalityOf` removes the first character of each tag, so #深度思考 arrives as 深度思考. The greeting
 * falls back to 朋友 for an empty nickname, which is also what a nickname of spaces becomes when the
 * persona is built.
 */
export const ColdStartResult = ({ persona, onShare, onEnter }: ColdStartResultProps) => (
  <PersonaResultView
    persona={{
      ...personalityOf(persona),
      image: <PersonaMascot type={persona.type} named />,
      hey: <span aria-hidden>Hey {persona.profile.nickname || '朋友'},</span>,
      youAre: '你是',
      tagsLabel: '画像标签',
      tone: persona.type.adjective.tone,
    }}
    start={{
      title: '画像起点',
      sentence: persona.startSentence,
      goalsLabel: '目标',
      goals: persona.goalLabels,
    }}
    legal={disclaimer}
  >
    <Button variant="secondary" size="lg" onClick={onShare}>
      分享画像
    </Button>
    <Button size="lg" onClick={onEnter}>
      进入我的画像
    </Button>
  </PersonaResultView>
);
