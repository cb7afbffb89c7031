/*
 * Shows the language picker at work: a choice changes the gallery's own language.
 */
import { Sample } from '#core/ui/gallery/sample.tsx';
import { LanguagePicker } from './language-picker.tsx';

export function LanguagePickerGallery() {
  return (
    <Sample name="switches the gallery">
      <LanguagePicker />
    </Sample>
  );
}
