// What other features may use of this one.

export { newPasswordProblems } from './data/new-password-problems.ts';
export { newPinProblems } from './data/new-pin-problems.ts';
export { phoneProblem } from './data/phone-problem.ts';
export { DigitsField } from './parts/code/digits-field.tsx';
export { OtpCodeStep } from './parts/code/otp-code-step.tsx';
export { PasswordStrength } from './parts/password/password-strength.tsx';
export { confirmNewPassword, newPassword, passwordsNotSame } from './parts/password/texts.ts';
export { getCode } from './texts.ts';
