/*
 * Drives the profile page through its states: a preview, full data, a cold start and loading. It
 * owns the visitor's persona and whether the questions are open, and hands ProfileDemo a mode, a
 * persona and the flow that fit the state. Finished questions store the persona and lead to the
 * cold page, from which the visitor can look at the full page and come back. ProfileDemo gets a
 * different key for each situation, so its tab and to-dos start afresh instead of leaking from one
 * state into the next.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { ConversationCompositionCard } from '#features/profilePage/composition/ConversationCompositionCard.tsx';
import { currentMonthKey } from '#features/profilePage/composition/monthKey.ts';
import { SegmentedTabs } from '#ui/form/SegmentedTabs.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { useDemoSignupStore } from '../../onboarding/signupStore.ts';
import { ColdStartFlow } from '../coldStart/ColdStartFlow.tsx';
import { type ColdStartPersona, presetPersonaFor } from '../coldStart/persona.ts';
import { DemoRolePicker } from '../DemoRolePicker.tsx';
import { PersonaArtContext, type PersonaArtStyle } from '../personaArt.ts';
import type { PersonaType } from '../personaTypes.ts';
import { ProfileDemo } from './ProfileDemo.tsx';

const states = [
  { value: 'preview', label: '预览' },
  { value: 'ready', label: '有数据' },
  { value: 'cold', label: '冷启动' },
  { value: 'loading', label: '加载中' },
] as const;

/**
 * `cold` first invites the user to answer the questions, and `preview` shows the page of a user who has put that off.
 * `full` shows how the page will look for a user who has answered the questions, once it has data.
 */
type DemoState = (typeof states)[number]['value'] | 'full';

interface ProfileDemoStatesProps {
  art: PersonaArtStyle;
  type: PersonaType;
  /**
   * If it is absent, the role picker is not shown. The picker also appears only in the states
   * ready and full, since no other state uses the type.
   */
  onTypeChange?: (type: PersonaType) => void;
}

function LoadingProfile() {
  // The month can be changed even while loading, but selecting a purpose does nothing.
  const [month, setMonth] = useState(currentMonthKey);
  return (
    <section aria-busy aria-label="画像加载中" className="grid grid-cols-1 gap-6">
      <Skeleton className="h-56 rounded-lg" />
      <ConversationCompositionCard
        loading
        month={month}
        onMonthChange={setMonth}
        selectedFunction="information_organization"
        onSelectFunction={() => {}}
      />
      <Skeleton className="h-40 rounded-lg" />
      <Skeleton className="h-40 rounded-lg" />
    </section>
  );
}

/** Shows the profile page in the state that the visitor selects. */
export function ProfileDemoStates({ art, type, onTypeChange }: ProfileDemoStatesProps) {
  // Captured once per mount, because the effect below takes the request out of the store. The
  // state and the open questions both start from this one value.
  const [startsWithQuestions] = useState(() => useDemoSignupStore.getState().isColdStartRequested);
  const [state, setState] = useState<DemoState>(startsWithQuestions ? 'cold' : 'preview');
  const [isAsking, setAsking] = useState(startsWithQuestions);
  const [persona, setPersona] = useState<ColdStartPersona>();
  // State rather than a ref: when React attaches the element, the setter causes another render,
  // and only then can ProfileDemo open its portal into it.
  const [demoBar, setDemoBar] = useState<HTMLElement | null>(null);
  // Remove the request only after rendering, because React may call the initializer of a state twice.
  useEffect(() => void useDemoSignupStore.getState().takeColdStartRequest(), []);

  // Handles the tabs only. It closes open questions in every case, and selecting the cold start
  // also drops the persona, so the visitor begins with the invitation again.
  function choose(next: DemoState): void {
    setAsking(false);
    if (next === 'cold') setPersona(undefined);
    setState(next);
  }

  // An existing persona is passed in as the starting point when the visitor answers again. The key
  // ties the flow to that persona, so another one mounts a new flow.
  const flow = isAsking && (
    <ColdStartFlow
      key={persona?.generatedAt}
      initial={persona}
      onExit={() => setAsking(false)}
      onDone={(result) => {
        // Sets the state directly, because choose would discard the persona that was just stored.
        // Questions opened from the preview end on the cold page in this way too.
        setPersona(result);
        setAsking(false);
        setState('cold');
      }}
    />
  );
  const ask = () => setAsking(true);

  function canvas(): ReactNode {
    if (state === 'loading') return <LoadingProfile />;
    // Both states show the preset persona for the selected type, not the visitor's own. The type
    // code is part of the key, so picking another type resets the tab and the to-dos.
    if (state === 'ready' || state === 'full') {
      // Goes around choose as well, so that the visitor's persona is still there on return.
      const backToOwn = { label: '回到我的画像', act: () => setState('cold') };
      return (
        <ProfileDemo
          key={`${state} ${type.code}`}
          mode="ready"
          persona={presetPersonaFor(type)}
          demoActions={state === 'full' ? [backToOwn] : []}
          demoBar={demoBar}
        />
      );
    }
    if (state === 'preview')
      return <ProfileDemo key="preview" mode="skipped" onStart={ask} flow={flow} />;
    // A cold start without a persona uses the mode skipped, since there are no answers to show
    // yet. Passing onLater is what makes it an invitation instead of the preview, and putting it
    // off switches to the preview state.
    if (!persona) {
      const later = () => choose('preview');
      return <ProfileDemo key="cold" mode="skipped" onStart={ask} onLater={later} flow={flow} />;
    }
    // Keyed by the time of generation, so answering again rebuilds the to-dos from the new
    // persona.
    return (
      <ProfileDemo
        key={persona.generatedAt}
        mode="cold"
        persona={persona}
        flow={flow}
        demoActions={[
          { label: '预览完整画像', act: () => setState('full') },
          { label: '重新作答', act: ask },
        ]}
        demoBar={demoBar}
      />
    );
  }

  // The state full has no tab of its own, so the tabs show it as the cold start from which it was
  // opened.
  return (
    <section
      id="profile"
      aria-label="画像页演示"
      lang="zh-CN"
      className="grid scroll-mt-6 grid-cols-1 gap-6"
    >
      <div className="flex flex-wrap items-center gap-3">
        {onTypeChange && (state === 'ready' || state === 'full') && (
          <DemoRolePicker value={type} onChange={onTypeChange} />
        )}
        <div ref={setDemoBar} />
        <SegmentedTabs
          label="画像状态"
          className="ml-auto max-sm:w-full sm:w-80"
          value={state === 'full' ? 'cold' : state}
          tabs={states}
          onChange={choose}
        />
      </div>
      <PersonaArtContext value={art}>{canvas()}</PersonaArtContext>
    </section>
  );
}
