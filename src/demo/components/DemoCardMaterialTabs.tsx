import { createContext, useContext } from 'react';
import { SegmentedTabs } from '#ui/form/SegmentedTabs.tsx';

export type DemoCardMaterial = 'solid' | 'glass';

/** What the cards of the page are made of. */
export const DemoCardsContext = createContext<{
  material: DemoCardMaterial;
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
