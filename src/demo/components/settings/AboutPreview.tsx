/*
 * Renders a settings card with the brand, a short slogan and one button for each entry of a
 * constant list of links. It holds no state; the glass flag is passed straight on to the card.
 */
import { appRoutes } from '#routing/paths.ts';
import { SettingsCard } from '#features/settings/SettingsCard.tsx';
import { Button } from '#ui/base/Button.tsx';
import { BrandLockup } from '#ui/brand/BrandLockup.tsx';

/**
 * The path doubles as the React key of its button, so no two entries may share one.
 */
const links = [
  { path: appRoutes.info, label: '了解 Vorlane' },
  { path: appRoutes.download, label: '下载客户端' },
];

export const AboutPreview = ({ glass }: { glass: boolean }) => (
  <SettingsCard glass={glass}>
    <div className="grid gap-3 p-4">
      <h3>
        <BrandLockup />
      </h3>
      <p>
        记录当下，连接想法。
        <br />
        录音、转写与纪要，在一处自然发生。
      </p>
      <div className="flex flex-wrap gap-2">
        {links.map(({ path, label }) => (
          <Button key={path} variant="secondary" size="sm" asChild>
            <a href={path} target="_blank" rel="noreferrer">
              {label}
            </a>
          </Button>
        ))}
      </div>
    </div>
  </SettingsCard>
);
