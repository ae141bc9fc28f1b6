/*
 * Renders one section with three routes into layered UI: buttons that open a sheet, buttons that
 * ask for confirmation, and controls inside the sheet that open a menu, a tooltip, a toast or a
 * confirmation. A single FloatingSheet serves all the look buttons: the clicked button stores its
 * props in state and sets the open flag. Confirmations run through one async function, which waits
 * for the answer and then shows a toast.
 */
import { useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { DropdownMenu } from '#ui/common/DropdownMenu.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import type { FloatingSheetProps } from '#ui/sheet/FloatingSheet.tsx';
import { useConfirm } from '#ui/sheet/useConfirm.tsx';
import { useToast } from '#ui/toast/useToast.ts';
import { Specimens } from './Specimens.tsx';
import { demoRetry } from './states/demoRetry.ts';

type Sheet = Pick<FloatingSheetProps, 'placement' | 'material'>;

/**
 * Each key is both the React key and the visible label of a button, and each value is spread onto
 * the sheet. An empty object, as for center, passes neither placement nor material, so the sheet
 * falls back on its own defaults.
 */
const sheets: Record<string, Sheet> = {
  center: {},
  left: { placement: 'left' },
  right: { placement: 'right' },
  top: { placement: 'top' },
  bottom: { placement: 'bottom' },
  soft: { material: 'soft' },
  glass: { material: 'glass' },
};

/** Shows sheets and dialogs, with the menus, tooltips and toasts that can open above them. */
export function LayersDemo() {
  const { t } = useTranslation();
  const showToast = useToast();
  const [confirm, question] = useConfirm();
  // Kept apart from the open flag, so closing changes only that flag and the sheet keeps its last
  // placement and material until another button is clicked.
  const [sheet, setSheet] = useState<Sheet>({});
  const [open, setOpen] = useState(false);

  // With danger true, the title and the confirm label both read common.delete; with false, both
  // read common.save. Callers discard the promise with void, because click and select handlers
  // have no use for it.
  const ask = async (danger: boolean) => {
    const confirmed = await confirm({
      title: t(danger ? 'common.delete' : 'common.save'),
      description: t('errors.crashHint'),
      confirmLabel: t(danger ? 'common.delete' : 'common.save'),
      danger,
      action: demoRetry,
    });
    // A falsy answer ends here without a toast.
    if (confirmed) showToast('演示操作已完成', 'success');
  };

  // The question element has to stay in the output for confirm to have a place to appear. It sits
  // beside the sheet, not inside it, so it is rendered whether the sheet is open or closed.
  return (
    <section
      id="layers"
      aria-labelledby="layers-heading"
      className="grid scroll-mt-6 grid-cols-1 gap-8"
    >
      <h3 id="layers-heading" lang="zh-CN" className="text-base font-semibold">
        浮层分层
      </h3>
      <Specimens name="FloatingSheet">
        {Object.entries(sheets).map(([name, look]) => (
          <Button
            key={name}
            variant="secondary"
            onClick={() => {
              setSheet(look);
              setOpen(true);
            }}
          >
            {name}
          </Button>
        ))}
      </Specimens>
      <Specimens name="useConfirm">
        <Button variant="secondary" onClick={() => void ask(false)}>
          {t('common.save')}
        </Button>
        <Button variant="secondary" onClick={() => void ask(true)}>
          {t('common.delete')}
        </Button>
      </Specimens>
      <FloatingSheet
        {...sheet}
        open={open}
        onClose={() => setOpen(false)}
        title={t('ui2.appearance')}
      >
        <div className="grid gap-4">
          <TextField label={t('login.username')} data-autofocus />
          <div className="flex flex-wrap gap-2">
            <DropdownMenu.Root>
              <DropdownMenu.Trigger>
                <Button variant="secondary">DropdownMenu</Button>
              </DropdownMenu.Trigger>
              <DropdownMenu.Content>
                <DropdownMenu.Item onSelect={() => void ask(true)}>
                  {t('common.delete')}
                </DropdownMenu.Item>
              </DropdownMenu.Content>
            </DropdownMenu.Root>
            <Button variant="secondary" tooltip={t('common.save')}>
              Tooltip
            </Button>
            <Button variant="secondary" onClick={() => showToast(t('common.saved'), 'success')}>
              Toast
            </Button>
          </div>
        </div>
      </FloatingSheet>
      {question}
    </section>
  );
}
