/*
 * Holds the card material shared by the page and the tabs that switch it. The tabs keep no state:
 * they read the material from the context and send the choice back through its setter.
 */
import { createContext, useContext } from 'react';
import { SegmentedTabs } from '#ui/form/SegmentedTabs.tsx';

export type DemoCardMaterial = 'solid' | 'glass';

/** The material of all cards on the page, and the function that changes it. */
export const DemoCardsContext = createContext<{
  material: DemoCardMaterial;
  /**
   * Outside a provider the default applies: the tabs show 'solid' and a click changes nothing.
   */
  setMaterial: (material: DemoCardMaterial) => void;
}>({ material: 'solid', setMaterial: () => {} });

const materials: { value: DemoCardMaterial; label: string }[] = [
  { value: 'solid', label: '实底卡片' },
  { value: 'glass', label: '原玻璃卡片' },
];

export function DemoCardMaterialTabs({ className }: { className?: string }) {
  const { material, setMaterial } = useContext(DemoCardsContext);
  return (
    <SegmentedTabs
      label="卡片材质"
      value={material}
      onChange={setMaterial}
      tabs={materials}
      className={className}
    />
  );
}
