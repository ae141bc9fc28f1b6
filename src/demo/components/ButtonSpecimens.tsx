/*
 * Lays out the button components in their variants, sizes and states, for comparison by eye. Each
 * component has its own `Specimens` group, and each `Example` in it holds one button. The buttons
 * have no click handlers here, so the loading and disabled states are fixed by props and don't
 * change. Labels come from the shared translations, so the examples follow the language of the
 * interface.
 */
import { useTranslation } from '#i18n/texts.ts';
import { Button, type ButtonProps } from '#ui/base/Button.tsx';
import { IconButton } from '#ui/base/IconButton.tsx';
import { GlassIconButton } from '#ui/common/GlassIconButton.tsx';
import { DeleteIconButton } from '#ui/form/DeleteIconButton.tsx';
import { MicIcon, PlusIcon, SearchIcon } from '#ui/icons/icons.ts';
import { BackButton } from '#ui/page/BackButton.tsx';
import { Example, Specimens } from './Specimens.tsx';

/**
 * Each variant is shown three times: normal, disabled and loading. The order here is the order on
 * the page. The type checks the names but not that the list is complete, so a new variant of
 * `Button` appears only after it is added here.
 */
const variants: ButtonProps['variant'][] = [
  'primary',
  'secondary',
  'outline',
  'ghost',
  'danger',
  'link',
];

/**
 * The three lists of variants can reuse the same keys, because React compares keys only within one
 * array. Buttons that contain just an icon get an `aria-label`, since the icon gives them no text.
 * The sizes are shown with icons of matching size: 14 for "sm", 16 for "md" and 18 for "lg". The
 * last glass button passes no tone, so it shows the default one, disabled.
 */
export function ButtonSpecimens() {
  const { t } = useTranslation();
  return (
    <>
      <Specimens name="Button" column="8.5rem">
        {variants.map((variant) => (
          <Example key={variant}>
            <Button variant={variant}>{t('common.save')}</Button>
          </Example>
        ))}
        {variants.map((variant) => (
          <Example key={variant}>
            <Button variant={variant} disabled>
              {t('common.save')}
            </Button>
          </Example>
        ))}
        {variants.map((variant) => (
          <Example key={variant}>
            <Button variant={variant} loading>
              {t('common.save')}
            </Button>
          </Example>
        ))}
        <Example>
          <Button size="sm">
            <PlusIcon size={14} />
            {t('common.add')}
          </Button>
        </Example>
        <Example>
          <Button size="md">
            <PlusIcon size={16} />
            {t('common.add')}
          </Button>
        </Example>
        <Example>
          <Button size="lg">
            <PlusIcon size={18} />
            {t('common.add')}
          </Button>
        </Example>
        <Example>
          <Button size="icon-sm" variant="ghost" tooltip aria-label={t('common.add')}>
            <PlusIcon size={16} />
          </Button>
        </Example>
        <Example>
          <Button asChild variant="secondary">
            <a href="#controls">{t('common.view')}</a>
          </Button>
        </Example>
      </Specimens>
      <Specimens name="BackButton">
        <Example>
          <BackButton label={t('common.back')} />
        </Example>
        <Example>
          <BackButton label={t('common.back')} showLabel />
        </Example>
      </Specimens>
      <Specimens name="IconButton">
        <Example>
          <IconButton aria-label={t('common.view')} className="size-9">
            <SearchIcon size={18} />
          </IconButton>
        </Example>
        <Example>
          <IconButton aria-label={t('common.view')} className="size-9" disabled>
            <SearchIcon size={18} />
          </IconButton>
        </Example>
      </Specimens>
      <Specimens name="DeleteIconButton">
        <Example>
          <DeleteIconButton />
        </Example>
        <Example>
          <DeleteIconButton disabled />
        </Example>
        <Example>
          <DeleteIconButton loading />
        </Example>
      </Specimens>
      <Specimens name="GlassIconButton">
        {['quiet', 'selected', 'danger'].map((tone) => (
          <Example key={tone}>
            <GlassIconButton tone={tone} aria-label={t('common.add')} className="relative size-10">
              <MicIcon size={18} />
            </GlassIconButton>
          </Example>
        ))}
        <Example>
          <GlassIconButton aria-label={t('common.add')} className="relative size-10" disabled>
            <MicIcon size={18} />
          </GlassIconButton>
        </Example>
      </Specimens>
    </>
  );
}
