/*
 * Lays out the animated icons and other moving parts so that each can be tried by hand. Constant
 * tables supply the icon specimens, and loops turn the entries into buttons. Where a part has two
 * states, Interactive holds a boolean and hands it to a render function with its setter; the click
 * handler flips it, and the new value reaches the icon as a prop. The tabbed panes work the same
 * way with a tab name in place of the boolean.
 */
import type { LiveTab } from '#features/live/panes/liveTab.ts';
import { LiveTabbedPanes } from '#features/live/panes/LiveTabbedPanes.tsx';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { RefreshCw, Settings, Trash2 } from '#ui/icons/icons.ts';
import { iconShapes } from '#ui/icons/iconShapes.ts';
import { MorphIcon } from '#ui/morph/MorphIcon.tsx';
import { AnimatedIcon } from '#ui/motion/AnimatedIcon.tsx';
import { CompletionIcon } from '#ui/motion/CompletionIcon.tsx';
import { DisclosureIcon } from '#ui/motion/DisclosureIcon.tsx';
import { PlaybackGlyph } from '#ui/motion/PlaybackGlyph.tsx';
import { StateArt } from '#ui/motion/StateArt.tsx';
import { DemoSection } from './DemoSection.tsx';
import { PromoSignalDemo } from './PromoSignalDemo.tsx';
import { Example, Interactive, Specimens } from './Specimens.tsx';

/**
 * The first name is the icon shown while off, the second the one shown while on. With copy and
 * check, false picks iconShapes.copy and true picks iconShapes.check. Both must be keys of
 * iconShapes; as const keeps them as literal types, so the compiler can check the lookup. The
 * first name is also the React key and must not repeat.
 */
const pairs = [
  ['copy', 'check'],
  ['eye', 'eyeOff'],
  ['volume', 'mute'],
  ['fullscreen', 'exitFullscreen'],
  ['chevronRight', 'chevronLeft'],
] as const;

/**
 * The kind selects the animation and also serves as the React key and the button text, so it is
 * not translated. The as const keeps each entry a pair; without it, both positions would have the
 * mixed type of string or component.
 */
const animatedIcons = [
  ['refresh', RefreshCw],
  ['delete', Trash2],
  ['settings', Settings],
] as const;

/**
 * The three icons name their boolean prop differently: playing, open and completed. Each draw
 * function hides that difference, so one loop can render them all from the same on value.
 */
const glyphs = [
  { name: 'PlaybackGlyph', draw: (on: boolean) => <PlaybackGlyph playing={on} /> },
  { name: 'DisclosureIcon', draw: (on: boolean) => <DisclosureIcon open={on} /> },
  { name: 'CompletionIcon', draw: (on: boolean) => <CompletionIcon completed={on} /> },
];

export function MotionSection() {
  const { t } = useTranslation();
  // The labels of the toggle buttons stay the same in both states, and aria-pressed carries the
  // state to assistive technology. The pending CompletionIcon and the busy refresh icon stand
  // outside the loops because their props are fixed and no click changes them.
  return (
    <DemoSection id="motion" hint="点一下按钮，看图标怎样变成另一个。">
      <Specimens name="MorphIcon">
        {pairs.map(([from, to]) => (
          <Interactive key={from} initial={false}>
            {(on, turn) => (
              <Button
                variant="outline"
                aria-pressed={on}
                aria-label={`${from} → ${to}`}
                onClick={() => turn(!on)}
              >
                <MorphIcon icon={iconShapes[on ? to : from]} size={20} />
              </Button>
            )}
          </Interactive>
        ))}
      </Specimens>
      <Specimens name="PlaybackGlyph, DisclosureIcon, CompletionIcon">
        {glyphs.map(({ name, draw }) => (
          <Interactive key={name} initial={false}>
            {(on, turn) => (
              <Button
                variant="outline"
                aria-pressed={on}
                aria-label={name}
                onClick={() => turn(!on)}
              >
                {draw(on)}
              </Button>
            )}
          </Interactive>
        ))}
        <Example>
          <CompletionIcon completed={false} pending />
        </Example>
      </Specimens>
      <Specimens name="AnimatedIcon">
        {animatedIcons.map(([kind, icon]) => (
          <Button key={kind} variant="outline">
            <AnimatedIcon kind={kind} icon={icon} size={16} />
            {kind}
          </Button>
        ))}
        <Button variant="outline" aria-busy>
          <AnimatedIcon kind="refresh" size={16} busy />
          {t('common.loading')}
        </Button>
      </Specimens>
      <Specimens name="LiveTabbedPanes">
        <div className="vl-card h-48 w-88 max-w-full p-4" lang="zh-CN">
          <Interactive<LiveTab> initial="transcript">
            {(tab, onTabChange) => (
              <LiveTabbedPanes
                {...{ tab, onTabChange }}
                transcript="我们先定下周三上线，再逐项核对清单。"
                summary="周三上线，清单逐项核对。"
                transcriptLabel="实时转写"
                summaryLabel="会中纪要"
              />
            )}
          </Interactive>
        </div>
      </Specimens>
      <Specimens name="promoSignal">
        <PromoSignalDemo />
      </Specimens>
      <Specimens name="StateArt">
        {(['sm', 'md', 'lg'] as const).map((size) => (
          <Example key={size}>
            <StateArt kind="processing" size={size} />
          </Example>
        ))}
      </Specimens>
    </DemoSection>
  );
}
