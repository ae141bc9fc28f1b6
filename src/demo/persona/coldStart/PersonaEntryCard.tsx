/*
 * Fills the shared entry card with the demo's texts and its animal wheel, and passes the two
 * decisions on to the parent. The progress is fixed at 0, which matches the texts saying that two
 * steps remain.
 */
import { ColdStartEntryCard } from '#features/profilePage/coldStart/ColdStartEntryCard.tsx';
import { DemoAnimalWheel } from '../DemoAnimalWheel.tsx';

interface PersonaEntryCardProps {
  name: string;
  onStart: () => void;
  onLater: () => void;
}

/** Invites the visitor to create a persona now or later. */
export const PersonaEntryCard = ({ name, onStart, onLater }: PersonaEntryCardProps) => (
  <ColdStartEntryCard
    done={0}
    wheel={<DemoAnimalWheel />}
    onContinue={onStart}
    onLater={onLater}
    texts={{
      preview: '你的画像 · 预览',
      lock: '还差 2 步解锁',
      hey: `Hey ${name},`,
      youAre: '你是',
      start: '画像起点',
      title: '你的第一个',
      progress: '两步即可完成',
      tasks: ['你的倾向', '你的目标'],
      done: '已完成',
      go: '去完成',
      action: '生成画像',
      later: '稍后再做',
    }}
  />
);
