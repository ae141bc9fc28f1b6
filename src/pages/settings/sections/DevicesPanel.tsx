/*
 * Shows the push device section as a settings panel, without any props.
 */
import { PushDeviceSection } from '#personal/PushDeviceSection.tsx';

export const DevicesPanel = () => <PushDeviceSection />;
