/*
 * Keeps the editable texts of a project and saves the ones that differ from the known record.
 * Saving validates the input, fetches the current record to detect edits by others, sends only the
 * changed fields, and puts the answer into the store. The ignore rules are a list in the record
 * but one text in the form, so they are joined for editing and parsed again before saving.
 */
import { useState } from 'react';
import { normalizeName } from '#base/normalizeName.ts';
import { projectApi } from '#features/projects/api.ts';
import { applyIgnoreRules } from '#features/projects/device/binding.ts';
import { isProjectConflict } from '#features/projects/failures.ts';
import { parseIgnoreRules } from '#features/projects/parseIgnoreRules.ts';
import { useProjectStore } from '#features/projects/projectStore.ts';
import type { ProjectRecord } from '#features/projects/records.ts';
import { useSharedForm } from '#ui/saving/useSharedForm.ts';
import type { useProjectChanges } from '../frame/useProjectChanges.ts';

/**
 * Puts one rule on each line: the rules `*.log` and `secrets/` become a text of two lines.
 */
const textsOf = ({ name, description, ignore_rules }: ProjectRecord) => ({
  name,
  description,
  rules: ignore_rules.join('\n'),
});
type Texts = ReturnType<typeof textsOf>;
const fields = ['name', 'description', 'rules'] as const;

/** Returns the texts of the settings form, and saves them. Fields that the user hasn't changed follow other members. */
export function useProjectTexts(
  project: ProjectRecord,
  change: ReturnType<typeof useProjectChanges>['change'],
) {
  const { project_id } = project;
  const known = textsOf(project);
  // `known` is a new object on each render, whereas its JSON string stays equal as long as the
  // texts do.
  const form = useSharedForm(known, JSON.stringify(known), fields);
  const texts = form.form;
  const [invalidField, setInvalidField] = useState<'name' | 'rules'>();

  function changeTexts(text: Partial<Texts>): void {
    form.change(text);
    setInvalidField(undefined);
  }

  async function save(): Promise<boolean> {
    const name = normalizeName(texts.name);
    const rules = parseIgnoreRules(texts.rules);
    // Only one field is marked at a time, and the name takes precedence if both are invalid. An
    // empty list of rules passes, because an empty array is truthy.
    if (!name || !rules) {
      setInvalidField(name ? 'rules' : 'name');
      return false;
    }
    const wanted: Texts = { name, description: texts.description, rules: rules.join('\n') };
    // Compares the normalized values, not the raw input, so a difference that normalizing removes
    // isn't sent.
    const changed = fields.filter((field) => wanted[field] !== known[field]);
    // Set in `work` and read in `failed`, to tell a conflicting edit from a failed request.
    let isChangedElsewhere = false;
    return change({
      async work() {
        // For a name known as "A" and changed to "B", a current "A" or "B" lets the save go on,
        // while "C" stops it before anything is overwritten.
        const current = textsOf(await useProjectStore.getState().fetchProject(project_id));
        // A field that already has the wanted value was saved by an earlier request whose response was lost.
        isChangedElsewhere = changed.some(
          (field) => ![known[field], wanted[field]].includes(current[field]),
        );
        if (isChangedElsewhere) throw new Error('changed elsewhere');
        const saved = await projectApi.updateProject(project_id, {
          name: changed.includes('name') ? name : undefined,
          description: changed.includes('description') ? texts.description : undefined,
          ignore_rules: changed.includes('rules') ? rules : undefined,
        });
        useProjectStore.getState().upsertProject(saved);
        // Not awaited, so the save counts as done without waiting for the rules to be applied.
        if (changed.includes('rules')) void applyIgnoreRules(project_id, saved.ignore_rules);
      },
      done: 'projects.settings.saved',
      failed(failure) {
        if (isChangedElsewhere) return 'profile.resourceConflict';
        return isProjectConflict(failure)
          ? 'projects.polish.nameTaken'
          : 'projects.settings.saveFailed';
      },
    });
  }

  return {
    texts,
    isChanged: form.isChanged,
    /** The texts that the user has changed but not saved. */
    changedTexts: fields
      .filter((field) => form.isChanged && texts[field] !== known[field])
      .map((field) => texts[field])
      .join('\n\n'),
    invalidField,
    changeTexts,
    save: () => form.submit(save),
  };
}
