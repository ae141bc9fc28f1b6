import type { KeyboardEvent } from 'react';
import { useAnchoredPopover } from '#ui/geometry/useAnchoredPopover.ts';
import { MomentMentionPanel } from './MomentMentionPanel.tsx';
import { SkillPickerPanel } from './SkillPickerPanel.tsx';
import type { Composer } from './useComposer.ts';

/** What can be chosen while the user writes: moments after an at sign, skills after a slash. */
export function ComposerPanels({ composer }: { composer: Composer }) {
  const { id, field, mentions, skills } = composer;
  const list = skills.open ? skills : mentions;
  const { anchorRef, panelRef } = useAnchoredPopover(list.open, 8);

  function closeByEscape(event: KeyboardEvent) {
    if (event.key !== 'Escape') return;
    event.preventDefault();
    event.stopPropagation();
    list.close();
    field.current?.focus();
  }

  return (
    <div ref={anchorRef} className="absolute inset-0 -z-1">
      {list.open && (
        // oxlint-disable-next-line jsx-a11y/no-static-element-interactions -- only the key that closes it
        <div
          ref={panelRef}
          id={`${id}-panel`}
          className="vl-pop m-0 flex max-h-80 w-(--vl-popover-anchor-width) flex-col overflow-hidden rounded-lg border border-line bg-panel p-0 text-ink shadow-lg"
          onKeyDown={closeByEscape}
        >
          {skills.open ? (
            <SkillPickerPanel composer={composer} />
          ) : (
            <MomentMentionPanel composer={composer} />
          )}
        </div>
      )}
    </div>
  );
}
