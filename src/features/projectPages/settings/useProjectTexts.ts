import { normalizeName } from '#base/normalizeName.ts';
import { useState } from 'react';
import { projectApi } from '#features/projects/api.ts';
import { applyIgnoreRules } from '#features/projects/device/binding.ts';
import { isProjectConflict } from '#features/projects/failures.ts';
import { parseIgnoreRules } from '#features/projects/parseIgnoreRules.ts';
import { useProjectStore } from '#features/projects/projectStore.ts';
import type { ProjectRecord } from '#features/projects/records.ts';
import type { useProjectChanges } from '../frame/useProjectChanges.ts';

const textsOf = ({ name, description, ignore_rules }: ProjectRecord) => ({
  name,
  description,
  rules: ignore_rules.join('\n'),
});
type Texts = ReturnType<typeof textsOf>;

/** What others have written since the project was opened, in the fields in which the user has written otherwise. */
const othersTexts = (current: Texts, written: Partial<Texts>, opened: Texts): Partial<Texts> =>
  Object.fromEntries(
    Object.entries(current).filter(([name, text]) => {
      const field = name as keyof Texts;
      return field in written && text !== written[field] && text !== opened[field];
    }),
  );

/** What the user writes about a project. What others have written meanwhile is shown before it gives way. */
export function useProjectTexts(
  project: ProjectRecord,
  change: ReturnType<typeof useProjectChanges>['change'],
) {
  const { project_id } = project;
  /** What the user has written in place of what is known. */
  const [written, setWritten] = useState<Partial<Texts>>({});
  /** How the project was when the writing began. */
  const [opened, setOpened] = useState<Texts>();
  /** What others have written since in the same fields. The next save takes its place. */
  const [others, setOthers] = useState<Partial<Texts>>({});
  const [wrong, setWrong] = useState<'name' | 'rules'>();
  const known = textsOf(project);
  const texts = { ...known, ...written };
  const isChanged =
    texts.name !== known.name ||
    texts.description !== known.description ||
    texts.rules.trim() !== known.rules;

  function write(text: Partial<Texts>): void {
    setWritten({ ...written, ...text });
    setOpened((before) => before ?? known);
    setWrong(undefined);
  }

  async function save(): Promise<boolean> {
    const name = normalizeName(texts.name);
    const rules = parseIgnoreRules(texts.rules);
    if (!name || !rules) {
      setWrong(name ? 'rules' : 'name');
      return false;
    }
    const hasNewRules = rules.join('\n') !== known.rules;
    let changedElsewhere = false;
    return change({
      async work() {
        const current = textsOf(await useProjectStore.getState().fetchProject(project_id));
        const found = othersTexts(current, written, opened ?? known);
        setOthers(found);
        setOpened(current);
        changedElsewhere = Object.keys(found).length > 0;
        if (changedElsewhere) throw new Error('changed elsewhere');
        const saved = await projectApi.updateProject(project_id, {
          name: name === known.name ? undefined : name,
          description: texts.description === known.description ? undefined : texts.description,
          ignore_rules: hasNewRules ? rules : undefined,
        });
        useProjectStore.getState().upsertProject(saved);
        setWritten({});
        setOpened(undefined);
        if (hasNewRules) void applyIgnoreRules(project_id, saved.ignore_rules);
      },
      done: 'projects.settings.saved',
      failed(failure) {
        if (changedElsewhere) return 'ui2.sourceEdit.conflict';
        return isProjectConflict(failure)
          ? 'projects.polish.nameTaken'
          : 'projects.settings.saveFailed';
      },
    });
  }

  return { texts, written, isChanged, others, wrong, write, save };
}
