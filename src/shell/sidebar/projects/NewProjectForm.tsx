/*
 * Renders the inline form that names and creates a project. The typed name is local state, while
 * the request, its error and the form's visibility belong to the sidebar model. Submitting hands
 * the name to the model, and closing goes back through the model too, which lets ProjectList
 * unmount the form.
 */
import { type FormEvent, type KeyboardEvent, useEffect, useId, useRef, useState } from 'react';
import { projectLimits } from '#features/projects/projectLimits.ts';
import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { focusIfConnected, focusReturnTarget } from '#ui/environment/focusReturn.ts';
import type { WorkspaceSidebarModel } from '../useWorkspaceSidebarModel.ts';

/** Shows a field for the name of a new project, at the top of the project list. */
export function NewProjectForm({ model }: { model: WorkspaceSidebarModel }) {
  const { t } = useTranslation();
  const [name, setName] = useState('');
  // Read during the first render, before the effect below moves the focus into the field; later it
  // would no longer find the opener.
  const [opener] = useState(() => focusReturnTarget());
  const field = useRef<HTMLInputElement>(null);
  const errorId = useId();
  const { savingProject: saving, createProjectError: error } = model;
  useEffect(() => {
    // The field is disabled during the request and loses the focus. After an error, it gets the focus back.
    if (!saving) field.current!.focus();
  }, [saving]);

  // Runs on Escape, and on blur if the name is blank and nothing is being saved: '  ' closes the
  // form, 'Garden' keeps it open. The error is cleared too, so that it doesn't show when the form
  // opens again.
  const close = () => {
    model.clearCreateProjectError();
    model.setCreating(false);
  };
  const submit = (event: FormEvent) => {
    event.preventDefault();
    void model.createProject(name);
  };
  const closeByKey = (event: KeyboardEvent) => {
    if (event.key !== 'Escape') return;
    // Keeps handlers further up from reacting to the same Escape.
    event.stopPropagation();
    close();
    // Closing by blur skips this step, because the focus has already moved to where the user
    // wanted it.
    focusIfConnected(opener);
  };
  return (
    <form noValidate className="pb-1" onSubmit={submit}>
      <input
        ref={field}
        data-own-escape=""
        className={cn('vl-input h-8 px-2 py-0 pointer-coarse:h-11', error && 'vl-input--invalid')}
        value={name}
        maxLength={projectLimits.name}
        disabled={saving}
        aria-label={t('ui2.shell.sidebar.newProject')}
        aria-invalid={error !== undefined}
        aria-describedby={error && errorId}
        placeholder={t('ui2.shell.sidebar.newProjectPlaceholder')}
        onChange={(event) => {
          setName(event.target.value);
          model.clearCreateProjectError();
        }}
        onKeyDown={closeByKey}
        onBlur={() => !name.trim() && !saving && close()}
      />
      {error && (
        <p id={errorId} role="alert" className="vl-field-error px-2 pt-1">
          {error}
        </p>
      )}
    </form>
  );
}
