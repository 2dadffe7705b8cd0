import { ActionButton, type ActionButtonProps } from '#/ui/parts/ActionButton';

interface Props extends Omit<ActionButtonProps, 'tone' | 'outlined' | 'plain' | 'busy' | 'icon'> {
  variant?: 'primary' | 'secondary' | 'ghost';
  loading?: boolean;
}

/** `ActionButton` with the kit's own property names. */
export const AppButton = ({ variant = 'primary', loading, ...rest }: Props) => (
  <ActionButton
    {...rest}
    busy={loading}
    tone={variant === 'secondary' ? 'neutral' : 'accent'}
    plain={variant === 'ghost'}
  />
);
