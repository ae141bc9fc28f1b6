import { type KeyboardEvent, useState } from 'react';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { useAssistantStore } from '../../settings/assistantStore.ts';
import type { Skill } from '../../settings/records.ts';
import type { ChatWorkspace } from '../workspace.ts';
import { setDraft, writeOn } from './draftField.ts';
import { handleListKey } from './handleListKey.ts';
import { callsSkill, rankSkills, skillQuery } from './rankSkills.ts';
import { changeShownDraft, useShownDraft } from './shownDraft.ts';

const none: Skill[] = [];

/** Lets the user choose a skill, by typing a slash at the start of the draft or from the full list. */
export function useSkillPicker({ field }: ChatWorkspace, draft: string, enabled: boolean) {
  const skills = useAssistantStore((assistant) => assistant.skills);
  const loadSkills = useAssistantStore((assistant) => assistant.loadSkills);
  const { skill: chosen } = useShownDraft();
  /** The draft when the user opened the full list. The list closes as soon as the draft differs. */
  const [browsedDraft, setBrowsedDraft] = useState<string>();
  const [dismissed, setDismissed] = useState(false);
  const [wantedIndex, setIndex] = useState(0);
  if (dismissed && !callsSkill(draft)) setDismissed(false);

  const isBrowsing = browsedDraft === draft;
  if (browsedDraft !== undefined && !isBrowsing) setBrowsedDraft(undefined);
  const query = isBrowsing ? '' : skillQuery(draft);
  const open = enabled && !chosen && !dismissed && query !== undefined;
  const options = open ? rankSkills(skills ?? none, query) : none;
  const index = Math.min(wantedIndex, options.length - 1);

  // Load the skills each time the list opens, because another window may have added or deleted some.
  const { error } = useLoaded(open ? 'skills' : undefined, () => loadSkills(true));

  function close() {
    setDismissed(callsSkill(draft));
    setBrowsedDraft(undefined);
  }

  function pick({ name }: Skill) {
    changeShownDraft({ skill: name });
    setIndex(0);
    if (!isBrowsing) setDraft('');
    setBrowsedDraft(undefined);
    writeOn(field.current);
  }

  return {
    open,
    options,
    index,
    loaded: skills !== undefined,
    failed: error !== undefined,
    pick,
    close,
    /** Shows the list again after the user has closed it for the current slash. */
    reopen: () => setDismissed(false),
    toggle() {
      if (open) return close();
      setDismissed(false);
      setIndex(0);
      setBrowsedDraft(draft);
      writeOn(field.current);
    },
    /** Returns whether the list of skills has handled the key. */
    handleKey(event: KeyboardEvent): boolean {
      if (!open) return false;
      if (handleListKey(event, { index, count: options.length, select: setIndex, close }))
        return true;
      const isChoice = (event.key === 'Enter' && !event.shiftKey) || event.key === 'Tab';
      if (!isChoice || !options[index]) return false;
      pick(options[index]);
      event.preventDefault();
      return true;
    },
  };
}

export type SkillPicker = ReturnType<typeof useSkillPicker>;
