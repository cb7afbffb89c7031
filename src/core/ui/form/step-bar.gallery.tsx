import { useState } from 'react';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { Sample } from '../gallery/sample.tsx';
import { StepBar } from './step-bar.tsx';

const steps = [
  text('Type', 'Type', 'النوع'),
  text('Fichier', 'File', 'الملف'),
  text('Colonnes', 'Columns', 'الأعمدة'),
  text('Vérification', 'Check', 'التحقق'),
  text('Résultat', 'Result', 'النتيجة'),
];

export function StepBars() {
  const t = useText();
  const [current, show] = useState(1);
  const named = steps.map((step) => ({ label: t(step) }));
  return (
    <>
      <Sample name="tells where one is" wide>
        <StepBar steps={named} current={2} />
      </Sample>
      <Sample name="leads to each step" wide>
        <StepBar steps={named} current={current} onSelected={show} />
      </Sample>
    </>
  );
}
