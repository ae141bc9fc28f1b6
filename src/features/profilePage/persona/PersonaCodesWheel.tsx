/*
 * Turns the list of persona codes into items for the wheel, each with a picture from the client
 * and a translated name. The wheel itself keeps track of the current item and calls `currentLabel`
 * with its name.
 */
import { useTranslation } from '#i18n/texts.ts';
import { localPersonaImageUrl, wheelCodes } from './personaPicture.ts';
import { PersonaWheel } from './PersonaWheel.tsx';

/** Shows the animals of all personas on a wheel. */
export function PersonaCodesWheel() {
  const { t } = useTranslation();
  return (
    <PersonaWheel
      items={wheelCodes.map((code) => ({
        key: code,
        src: localPersonaImageUrl('', code),
        label: t(`profileCold.wheelAnimals.${code}`),
      }))}
      pill={t('profileCold.wheelPill')}
      hint={t('profileCold.wheelHint')}
      ariaLabel={t('profileCold.wheelLabel')}
      currentLabel={(name) => t('profileCold.wheelCurrent', { name })}
    />
  );
}
