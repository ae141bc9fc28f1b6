/** Props of a control for a setting that is chosen before a broadcast starts. */
export interface PickerProps<Value> {
  value: Value;
  onChange: (value: Value) => void;
  disabled?: boolean;
  /** Set when the broadcast is running and the setting can't be changed. */
  locked?: boolean;
}
