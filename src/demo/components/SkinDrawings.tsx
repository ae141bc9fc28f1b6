/*
 * Draws the slots of a skin in rows, with sample props for states such as idle, recording, active
 * or paused. Each row first looks up the slots of the current skin in the context and disappears
 * if none of its own are there, so a skin with few drawings gives a short page. The same component
 * can thus be placed under different slot maps and shows what each of them contains. The radar
 * chart is the one drawing whose geometry is calculated here, once, when the module loads.
 */
import type { ReactNode } from 'react';
import { sectionIcons } from '#features/summary/card/sectionIcons.ts';
import { useSkinContext } from '#ui/palette/skinContext.ts';
import { SkinSlot } from '#ui/slots/SkinSlot.tsx';
import type { SkinSlotName } from '#ui/slots/slots.ts';

/**
 * In the sidebar variant 'timeline' is drawn as active and 'record' as recording, while 'chat' and
 * 'profile' show the plain state.
 */
const navItems = ['record', 'timeline', 'chat', 'profile'] as const;
const momentKinds = ['conversation', 'note', 'image', 'file', 'link', 'feed', 'reflection'];
/**
 * `as const` keeps the literal names, which serve both as the kind of the slot and as the key into
 * `sectionIcons`.
 */
const sectionKinds = [
  'todo',
  'decisions',
  'meeting_overview',
  'questions',
  'knowledge_points',
  'examples',
  'risks_issues',
  'conflicts',
  'timeline',
  'quotes',
  'speakers',
  'full_content',
] as const;

/** Returns the corners of a shape in a radar chart with six axes. Each distance is measured from the centre. */
const corners = (...distances: number[]) =>
  distances.map((distance, axis) => {
    // Axis 0 points straight up and each further axis turns 60 degrees clockwise around the centre
    // (60, 52). The cosine is subtracted because y grows downwards in SVG. A distance of 40 on
    // axis 0 gives (60, 12), and 26 on axis 1 gives about (82.5, 39).
    const angle = (axis * Math.PI) / 3;
    return [60 + distance * Math.sin(angle), 52 - distance * Math.cos(angle)] as const;
  });
/**
 * Six equal distances make a regular hexagon. The largest reaches from y = 4 to y = 100 and so
 * fits the drawing height of 104. The order here is from the inside out, but the chart draws the
 * reversed list: the ring of 48 comes first, lies beneath the others and is the one marked as
 * outermost at index 0.
 */
const rings = [16, 32, 48].map((radius) => corners(...Array<number>(6).fill(radius)));
/**
 * One distance for each axis, all below 48, so the data shape stays inside the largest ring. Index
 * 2, the longest with 44, is the marker shown as selected.
 */
const values = corners(40, 26, 44, 20, 34, 42);

/** Shows the children only if the current skin fills at least one of the slots. */
function Row({ slots, children }: { slots: SkinSlotName[]; children: ReactNode }) {
  const drawn = useSkinContext().slots;
  // `in` tests whether the key exists, not what it holds. One filled slot is enough to show the
  // whole row, including the slots that the skin leaves empty.
  if (!slots.some((name) => name in drawn)) return null;
  return <div className="flex flex-wrap items-center gap-3">{children}</div>;
}

/** Shows every slot that the current skin fills, in all states of the slot. */
export const SkinDrawings = () => (
  <div className="grid gap-4">
    <Row slots={['chrome.ambience']}>
      <span className="relative h-24 flex-1 overflow-hidden rounded-md border border-line contain-paint">
        <SkinSlot name="chrome.ambience" />
      </span>
    </Row>
    <Row slots={['record.button']}>
      {(['idle', 'starting', 'recording'] as const).map((state) => (
        <span
          key={state}
          className="vl-record-button grid size-16 place-items-center rounded-full bg-accent text-accent-foreground"
        >
          <SkinSlot name="record.button" state={state} />
        </span>
      ))}
    </Row>
    <Row slots={['icon.mic', 'nav.icon']}>
      <SkinSlot name="icon.mic" size={26} />
      {navItems.map((item) => (
        <SkinSlot
          key={item}
          name="nav.icon"
          item={item}
          active={item === 'timeline'}
          variant="sidebar"
          recording={item === 'record'}
        />
      ))}
      <SkinSlot name="icon.mic" size={15} />
      <SkinSlot name="nav.icon" item="record" active variant="mobile" recording={false} />
    </Row>
    <Row slots={['icon.momentType']}>
      {momentKinds.map((kind) => (
        <SkinSlot key={kind} name="icon.momentType" kind={kind} size={15} />
      ))}
    </Row>
    <Row slots={['summary.icon']}>
      {sectionKinds.map((kind) => {
        // The capital letter matters: JSX would read a lower-case tag as an HTML element instead
        // of this variable.
        const Icon = sectionIcons[kind];
        return (
          <SkinSlot key={kind} name="summary.icon" kind={kind} tone="">
            <Icon size={15} />
          </SkinSlot>
        );
      })}
    </Row>
    <Row slots={['player.toggle', 'player.rail']}>
      {[true, false].map((playing) => (
        <span
          key={String(playing)}
          className="grid size-9 place-items-center rounded-full bg-accent text-accent-contrast"
        >
          <SkinSlot name="player.toggle" playing={playing} />
        </span>
      ))}
      <span className="relative h-5 flex-1">
        <SkinSlot name="player.rail" progress={0.45} />
      </span>
    </Row>
    <Row slots={['record.idle.companion']}>
      {(['idle', 'starting'] as const).map((state) => (
        <span key={state} className="min-w-0 flex-1 basis-[6rem]">
          <SkinSlot name="record.idle.companion" state={state} />
        </span>
      ))}
    </Row>
    <Row slots={['record.processing', 'auth.companion', 'empty.generic']}>
      <SkinSlot name="record.processing" size={72} />
      <SkinSlot name="auth.companion" size={96} />
      <SkinSlot name="empty.generic" size={64} />
      <SkinSlot name="empty.chat" size={64} />
      <SkinSlot name="empty.timeline" size={64} />
      <SkinSlot name="empty.profile" size={64} />
    </Row>
    <Row slots={['brand.mark', 'chat.assistant.avatar', 'profile.radar.path']}>
      <SkinSlot name="brand.mark" size={32} />
      <SkinSlot name="chat.assistant.avatar" speaking={false} />
      <SkinSlot name="chat.assistant.avatar" speaking />
      <svg width={120} height={104} fill="none" aria-hidden>
        {rings.toReversed().map((points, index) => (
          <SkinSlot
            key={index}
            name="profile.radar.path"
            points={points}
            kind="ring"
            outermost={index === 0}
          />
        ))}
        <SkinSlot name="profile.radar.path" points={values} kind="data" outermost={false} />
        {values.map(([x, y], index) => (
          <SkinSlot key={index} name="profile.radar.marker" x={x} y={y} selected={index === 2} />
        ))}
      </svg>
    </Row>
  </div>
);
