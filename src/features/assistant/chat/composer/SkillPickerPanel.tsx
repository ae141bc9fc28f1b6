/*
 * Draws the options of the skill picker, and below them a status text and a link to the skill
 * settings. The picker owns the options, the selected index and the pick action, and the panel
 * keeps no state of its own. Option ids join the composer's id with the position in the list, so
 * an id belongs to a position and not to a skill.
 */
import { Link } from 'react-router';
import { appRoutes } from '#routing/paths.ts';
import { useTranslation } from '#texts/texts.ts';
import { SparklesIcon } from '#ui/icons/icons.ts';
import { PanelOption } from './PanelOption.tsx';
import type { SkillPicker } from './useSkillPicker.ts';
import type { Composer } from './useComposer.ts';

function statusKey({ loaded, failed, options }: SkillPicker) {
  // A failure counts only while there are no skills at all. Once some are loaded, an error from a
  // later reload doesn't show here.
  if (!loaded)
    return failed ? 'assistant.settings.skills.loadFailed' : 'assistant.skillPicker.loading';
  // Undefined leaves the output element empty, because the options speak for themselves.
  return options.length === 0 ? 'assistant.skillPicker.empty' : undefined;
}

/** The skills that the user may call. */
export function SkillPickerPanel({ composer: { id, skills } }: { composer: Composer }) {
  const { t } = useTranslation();
  const status = statusKey(skills);
  return (
    <>
      <div
        id={`${id}-skills`}
        // oxlint-disable-next-line jsx-a11y/prefer-tag-over-role -- the focus stays where the user writes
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
          onPointerDown={(event) => event.preventDefault()}
        >
          {t('assistant.skillPicker.manage')}
        </Link>
      </div>
    </>
  );
}
