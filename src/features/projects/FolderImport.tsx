import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { IconButton } from '#ui/base/IconButton.tsx';
import { ignoreDoubleClick } from '#ui/base/ignoreDoubleClick.ts';
import { Form } from '#ui/form/Form.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import { FolderPlusIcon } from '#ui/icons/icons.ts';
import { EditorSheet } from '#ui/saving/EditorSheet.tsx';
import { SheetActions } from '#ui/sheet/SheetActions.tsx';
import { projectLimits } from './projectLimits.ts';
import { useLocalProjectImport } from './useLocalProjectImport.ts';

export interface FolderImportProps {
  /** Whether to show only an icon, for the header of a list. */
  compact?: boolean;
  /** Whether to show the button as a row of the sidebar. */
  row?: boolean;
}

/** Shows a button that creates a project from a folder on this computer. */
export function FolderImport({ compact, row }: FolderImportProps) {
  const { t } = useTranslation();
  const folder = useLocalProjectImport();
  const { busy, hasProject } = folder;
  const label = t('projects.workspace.addFolder');
  const start = ignoreDoubleClick(() => void folder.start());

  const opener = compact ? (
    <IconButton aria-label={label} className="vl-row-action" disabled={busy} onClick={start}>
      <FolderPlusIcon size={14} />
    </IconButton>
  ) : (
    <Button
      variant={row ? 'ghost' : 'secondary'}
      size="sm"
      className={row ? 'w-full justify-start' : undefined}
      loading={busy && !folder.asking}
      onClick={start}
    >
      <FolderPlusIcon size={15} />
      {label}
    </Button>
  );
  return (
    <>
      {opener}
      <EditorSheet
        kind="project"
        open={folder.asking}
        saving={busy}
        title={label}
        width="min(26rem, 100%)"
        onClose={folder.close}
      >
        <Form className="grid gap-4" onSubmit={folder.retry}>
          <TextField
            label={t('projects.form.name')}
            data-autofocus=""
            value={folder.name}
            maxLength={projectLimits.name}
            disabled={busy || hasProject}
            error={folder.nameError}
            onChange={({ target }) => folder.changeName(target.value)}
          />
          <SheetActions busy={busy} onCancel={folder.close}>
            {t(hasProject ? 'projects.local.bind' : 'projects.workspace.open')}
          </SheetActions>
        </Form>
      </EditorSheet>
    </>
  );
}
