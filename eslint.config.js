import parser from '@typescript-eslint/parser'
import vue from 'eslint-plugin-vue'

// Checks the templates. `oxlint` checks the scripts, and `vue-tsc` the types.
export default [
  { ignores: ['dist', 'android', 'ios'] },
  ...vue.configs['flat/essential'],
  {
    files: ['**/*.vue'],
    languageOptions: { parserOptions: { parser } },
    rules: {
      'vue/multi-word-component-names': 'off',
      'vue/v-bind-style': ['error', 'shorthand', { sameNameShorthand: 'always' }],
      // Enter also ends a half-written word, such as in pinyin. `keydown` reports this Enter, too, while `keypress`
      // doesn't.
      'vue/no-restricted-syntax': [
        'error',
        {
          selector: "VDirectiveKey[argument.name='keydown'][modifiers.length=1][modifiers.0.name='enter']",
          message: 'Use @keypress.enter, or half-written words are sent.',
        },
        {
          selector:
            "VElement[name=/^(input|textarea)$/] > VStartTag:not(:has([value.value='range'])) VDirectiveKey[name.name='model']",
          message: 'Use useInputHandler: v-model leaves out the word that is being written.',
        },
      ],
      // The server's HTML may contain scripts, so one of these functions has to remove them.
      'vue/no-v-html': ['error', { ignorePattern: '^(cleanHtml|safePostHtml)\\(' }],
    },
  },
  { files: ['src/renew-web-view.js'], languageOptions: { ecmaVersion: 5, sourceType: 'script' } },
]
