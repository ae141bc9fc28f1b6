/*
 * Shows the push device section as the whole devices panel.
 */
import { PushDeviceSection } from '#features/personal/devices/PushDeviceSection.tsx';

export const DevicesPanel = () => <PushDeviceSection />;
