/*
 * Draws the one popup list that belongs to the text field, filled with either moments or skills.
 * The state of both lists lives in the composer; the panels only read `options` and `index` and
 * report a choice through `pick`. `ComposerPanels` decides which list is shown, anchors it and
 * closes it on Escape. The element ids are built from the composer's `id`, and `DraftInput` builds
 * the same ids to point assistive technology at the list and its selected option.
 */
import type { KeyboardEvent } from 'react';
import { Link } from 'react-router';
import { formatShortDateTime } from '#i18n/dates.ts';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { Button } from '#ui/base/Button.tsx';
import { useAnchoredPopover } from '#ui/geometry/useAnchoredPopover.ts';
import { NotebookTextIcon, SparklesIcon } from '#ui/icons/icons.ts';
import { PanelOption } from './PanelOption.tsx';
import type { Composer } from './useComposer.ts';
import type { SkillPicker } from './useSkillPicker.ts';

/**
 * The states are ranked: a full message hides a failure, and a failure hides loading. With
 * `isFull` and `failed` both true, the limit text appears without a retry button, because more
 * matches couldn't be picked anyway.
 */
function Status({ mentions }: Composer) {
  const { t } = useTranslation();
  const { isFull, failed, loading, retry } = mentions;
  if (!isFull && !failed && !loading) return null;
  return (
    <output className="flex items-center gap-2 border-t border-line px-3 py-2 text-xs text-muted">
      {isFull ? t('chat.mentionLimit') : t(failed ? 'chat.mentionFailed' : 'common.loading')}
      {!isFull && failed && (
        <Button variant="link" size="sm" className="text-xs" onClick={() => void retry()}>
          {t('common.retry')}
        </Button>
      )}
    </output>
  );
}

/** Lists the moments that match the text after the at sign. */
function MomentMentionPanel({ composer }: { composer: Composer }) {
  const { t } = useTranslation();
  // With the id `c1`, the list is `c1-mentions` and its third option is `c1-mention-2`.
  // `DraftInput` writes these names into `aria-controls` and `aria-activedescendant`, so a change
  // here needs the same change there.
  const { id, mentions } = composer;
  return (
    <>
      <div
        id={`${id}-mentions`}
        role="listbox"
        aria-label={t('chat.mentionTitle')}
        className="min-h-0 overflow-y-auto p-1"
      >
        {mentions.options.map((moment, index) => (
          <PanelOption
            key={moment.id}
            id={`${id}-mention-${index}`}
            selected={index === mentions.index}
            disabled={mentions.isFull}
            onPick={() => mentions.pick(moment)}
          >
            <NotebookTextIcon size={16} className="text-muted" />
            <span className="min-w-0 flex-1 truncate">{moment.title}</span>
            <span className="text-xs text-faint tabular-nums">
              {formatShortDateTime(moment.occurred_at || moment.created_at)}
            </span>
          </PanelOption>
        ))}
      </div>
      <Status {...composer} />
    </>
  );
}

/**
 * A failure counts only until the skills have loaded once. With `loaded` and `failed` both true
 * and three options, the result is `undefined` and the list stands without a message. With
 * `loaded` true and no options, the result is the key for an empty list.
 */
function statusKey({ loaded, failed, options }: SkillPicker) {
  if (!loaded)
    return failed ? 'assistant.settings.skills.loadFailed' : 'assistant.skillPicker.loading';
  return options.length === 0 ? 'assistant.skillPicker.empty' : undefined;
}

/** Lists the skills that match the text after the slash. */
function SkillPickerPanel({ composer: { id, skills } }: { composer: Composer }) {
  const { t } = useTranslation();
  // Without a status the `output` element below stays in place but empty, which also keeps the
  // link at the end of the row.
  const status = statusKey(skills);
  return (
    <>
      <div
        id={`${id}-skills`}
        role="listbox"
        aria-label={t('assistant.skillPicker.label')}
        className="min-h-0 overflow-y-auto border-b border-line p-1 empty:hidden"
      >
        {skills.options.map((skill, index) => (
          <PanelOption
            key={skill.skill_id}
            id={`${id}-skill-${index}`}
            selected={index === skills.index}
            onPick={() => skills.pick(skill)}
          >
            <SparklesIcon size={16} className="mt-0.5 self-start text-accent" />
            <span className="grid min-w-0 flex-1">
              <span className="truncate">
                <span className="font-medium">/{skill.name}</span> {skill.title}
              </span>
              <span className="truncate text-xs text-muted">{skill.description}</span>
            </span>
          </PanelOption>
        ))}
      </div>
      <div className="flex items-center gap-2 px-3 py-2 text-xs text-muted">
        <output className="flex-1">{status && t(status)}</output>
        <Link
          to={appRoutes.assistantSettingsSection('skills')}
          className="rounded-sm transition-colors hover:text-ink"
        >
          {t('assistant.skillPicker.manage')}
        </Link>
      </div>
    </>
  );
}

/** Shows a list above the text field: moments after an at sign, or skills after a slash. */
export function ComposerPanels({ composer }: { composer: Composer }) {
  // The blur handler in `DraftInput` looks for the element `${id}-panel`. If the focus moves into
  // it, for example to the link or the retry button, the lists stay open.
  const { id, field, mentions, skills } = composer;
  // Skills win if both lists are open. If neither is, this is the closed mentions list, so
  // `list.open` is false and no panel is drawn. Escape closes the same list that is shown.
  const list = skills.open ? skills : mentions;
  const { anchorRef, panelRef } = useAnchoredPopover(list.open, 8);

  // Handles keys pressed while the focus is inside the panel; keys pressed in the text field go to
  // `composer.handleKey`.
  function closeByEscape(event: KeyboardEvent) {
    if (event.key !== 'Escape') return;
    event.preventDefault();
    // Keeps React handlers further up from acting on the same key press.
    event.stopPropagation();
    list.close();
    // The focused element goes away with the panel, so the focus has to return to the text field
    // for the user to keep typing.
    field.current?.focus();
  }

  // The anchor element is rendered even while the list is closed, so it already exists when the
  // panel opens.
  return (
    <div ref={anchorRef} className="absolute inset-0 -z-1">
      {list.open && (
        // oxlint-disable-next-line jsx-a11y/no-static-element-interactions -- only the key that closes it
        <div
          ref={panelRef}
          id={`${id}-panel`}
          className="vl-pop m-0 flex max-h-80 w-(--vl-popover-anchor-width) flex-col overflow-hidden rounded-lg border border-line bg-panel p-0 text-ink shadow-lg"
          onKeyDown={closeByEscape}
          // A click leaves the focus in the text field. Otherwise, the list would close before the click ends.
          onPointerDown={(event) => event.preventDefault()}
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
